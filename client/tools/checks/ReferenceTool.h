#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Component.h"

namespace engine {
class Node;
}

namespace client {

/// Finds what uses something. Each search writes the paths of what it has found into "OutPut/脚本查找结果.txt" in the
/// working folder, a line each. The searches without arguments look below `TargetObject` for what the fields say.
class ReferenceTool : public engine::Component {
public:
    std::string ClassName, MetaString, AtlasString, NodeString;
    std::shared_ptr<engine::Asset> FilePath;
    engine::Ref<engine::Node> TargetObject;

    /// Components of that type and those derived from it.
    void FindTypeName(engine::Ref<engine::Node> object, std::string typeName);
    void FindTypeName() { FindTypeName(TargetObject, ClassName); }
    /// Sprites of the atlas of that plain name, such as "Common".
    void FindAtlasName(engine::Ref<engine::Node> object, std::string atlasName);
    void FindAtlasName() { FindAtlasName(TargetObject, AtlasString); }
    void FindNodeName(engine::Ref<engine::Node> object, std::string nodeName);
    void FindNodeName() { FindNodeName(TargetObject, NodeString); }

    /// Adds all that is below the parent, children before what holds them.
    static void FindChildGameObject(const engine::Node& parent, std::vector<engine::Ref<engine::Node>>& list);
    /// The names from the root down, with "/" between them; empty for no node.
    static std::string GetTransformFullName(engine::Ref<engine::Node> transform);

private:
    BOOST_DESCRIBE_CLASS(ReferenceTool, (Component),
                         (ClassName, MetaString, AtlasString, NodeString, FilePath, TargetObject,
                          (void(engine::Ref<engine::Node>, std::string))FindTypeName, (void())FindTypeName,
                          (void(engine::Ref<engine::Node>, std::string))FindAtlasName, (void())FindAtlasName,
                          (void(engine::Ref<engine::Node>, std::string))FindNodeName, (void())FindNodeName),
                         (), ())
};

}  // namespace client
