#pragma once

#include <string>
#include <vector>

#include "engine/math/Types.h"

namespace engine {
struct TypeInfo;
}

namespace client {

class MemberDrawer;

/// Shows the static members of a type that the tester names.
class StaticInspector {
public:
    void Draw(MemberDrawer& members);

private:
    void ChooseStaticType();
    void AddStaticProperty();

    const engine::TypeInfo* staticType = nullptr;
    std::string staticTypeStr, addStaticStr;
    std::vector<std::string> inspect_static_property;
    glm::vec2 staticScrollPos{0};
};

}  // namespace client
