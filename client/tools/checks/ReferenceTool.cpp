/*
 * Each search collects nodes below a given one and hands them to Report, which logs their paths
 * and writes them to a file. An empty search text skips the search but not the report, so a result
 * of 0 is written as well. With a search text, the given node must exist.
 */
#include "client/tools/checks/ReferenceTool.h"

#include "client/core/Logger.h"
#include "engine/base/Files.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

using engine::Node;
using engine::Ref;

void Report(const std::vector<Ref<Node>>& found) {
    const auto folder = engine::AppFolders().working / "OutPut";
    // An existing folder is no error here.
    std::filesystem::create_directories(folder);
    std::string lines;
    for (const Ref<Node> node : found) {
        const std::string path = ReferenceTool::GetTransformFullName(node);
        Logger::Debug("TransformFullPath:{0}", path);
        lines += path + "\n";
    }
    engine::OutputFile(folder / "脚本查找结果.txt", engine::OutputFile::Content::Dropped).Write(lines);
    Logger::Debug("查找完成，共有{0}条数据", found.size());
}

}  // namespace

void ReferenceTool::FindTypeName(Ref<Node> object, std::string typeName) {
    const engine::Types& types = engine::Types::All();
    std::vector<Ref<Node>> found;
    // An empty or unknown type name leaves the pointer null and skips the loop. Matches are added
    // per component, so a node with two fitting components is listed twice.
    if (const engine::TypeInfo* type = typeName.empty() ? nullptr : types.Find(typeName))
        for (const Ref<Component> component : object->GetAllBelow<Component>(engine::Search::All))
            if (const engine::TypeInfo* own = types.Of(*component); own && own->Is(*type))
                found.push_back(&component->GetNode());
    Report(found);
}

void ReferenceTool::FindAtlasName(Ref<Node> object, std::string atlasName) {
    std::vector<Ref<Node>> found;
    if (!atlasName.empty())
        for (const auto sprite : object->GetAllBelow<engine::WidgetSprite>(engine::Search::All))
            if (sprite->AtlasName() == atlasName) found.push_back(&sprite->GetNode());
    Report(found);
}

void ReferenceTool::FindNodeName(Ref<Node> object, std::string nodeName) {
    std::vector<Ref<Node>> found;
    if (!nodeName.empty()) FindChildGameObject(*object, found);
    // The whole tree is gathered first and then cut down to exact, case-sensitive matches. The
    // start node itself is not among them.
    std::erase_if(found, [&](Ref<Node> node) { return node->Name() != nodeName; });
    Report(found);
}

// Appends without clearing the list. The recursion comes before the push: for A that holds B and
// C, the order is B, C, A.
void ReferenceTool::FindChildGameObject(const Node& parent, std::vector<Ref<Node>>& list) {
    for (const Ref<Node> child : parent.Children()) {
        FindChildGameObject(*child, list);
        list.push_back(child);
    }
}

std::string ReferenceTool::GetTransformFullName(Ref<Node> transform) {
    return transform ? transform->Path() : "";
}

}  // namespace client
