/*
 * Declares a component whose fields range over numbers, text, a colour, assets, an enum and nested
 * structures, for trying the inspector's editors. The describe macros make the listed members
 * known at compile time, and DescribeProperties registers those that are reached through getters
 * and setters.
 */
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"

namespace engine {
// The list is only named by reference below, so a declaration is enough.
template <class T>
class PropertyList;
}

namespace client {

/// Has a member of each kind that the inspector edits, to try it on.
class DemoClass : public engine::Component {
public:
    struct SubStructure {
        int ivalue = 0;
        std::string strValue;

        BOOST_DESCRIBE_CLASS(SubStructure, (), (ivalue, strValue), (), ())
    };
    struct SubClass {
        std::string strValue = "str";
        std::vector<int> array;
        std::map<std::string, int> dict;

        BOOST_DESCRIBE_CLASS(SubClass, (), (strValue, array, dict), (), ())
    };
    enum class AEnum { e1, e2, e3 };
    BOOST_DESCRIBE_NESTED_ENUM(AEnum, e1, e2, e3)

    SubStructure subStructure;
    SubClass subClass;
    int intValue = 20;
    // One more than the largest 32-bit int, 2147483647, so an editor that narrows to int would
    // change it.
    std::int64_t longValue = 2147483648;
    float floatValue = 20.1f;
    double doubleValue = 40.00013;
    engine::Color color;
    std::string str1 = "readonly property";
    std::string str2 = "property can be set";
    std::shared_ptr<engine::Texture> tex;
    std::shared_ptr<engine::Sprite> sprite;
    AEnum e = AEnum::e1;
    std::shared_ptr<engine::Material> mat;

    static void DescribeProperties(engine::PropertyList<DemoClass>& list);
    void TestPublicMethod();
    /// Makes another one, and has the inspector watch its "intValue".
    void DemoAddProperty();

private:
    std::string ReadonlyProperty() const { return str1; }
    std::string SetProperty() const { return str2; }
    void SetSetProperty(std::string value) { str2 = std::move(value); }
    // Returns a copy: changing a part of it alters nothing until the whole structure goes back
    // through SetGetSubStructure.
    SubStructure GetSubStructure() const { return subStructure; }
    void SetGetSubStructure(SubStructure value) { subStructure = std::move(value); }
    void TestMethod();

    // The last list is for private members. The private getters and setters are not in it, as
    // DescribeProperties registers them.
    BOOST_DESCRIBE_CLASS(DemoClass, (Component),
                         (subStructure, subClass, intValue, longValue, floatValue, doubleValue, color, str1, str2, tex,
                          sprite, e, mat, TestPublicMethod, DemoAddProperty),
                         (), (TestMethod))
};

}  // namespace client
