#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/Json.h"
#include "engine/object/Asset.h"
#include "engine/object/Ref.h"

namespace engine {

class Node;

/// Finds an asset that a template names, as the kind that the field wants; null when there is none.
using AssetSource = std::function<std::shared_ptr<Asset>(const std::string& name, std::type_index kind)>;

/// A tree of nodes that never runs itself and is copied into the scene. A scene is a template of several roots.
class Template : public Asset {
public:
    Template();
    explicit Template(std::unique_ptr<Node> root);
    ~Template() override;

    /// Throws MissingReference for an empty one.
    const Node& Root() const;
    std::vector<const Node*> Roots() const;
    void AddRoot(std::unique_ptr<Node> root);

private:
    std::vector<std::unique_ptr<Node>> mRoots;
};

/// Reads the JSON form:
///
///     {"name": "Door", "active": true, "layer": 5, "tag": "", "position": [0, 0, 0], "rotation": [0, 90, 0],
///      "scale": [1, 1, 1], "components": [{"Collider": {"size": [1, 2, 1], "target": "Door/Hinge"}}], "children": […]}
///
/// A scene is {"roots": [ … ]}. Fields are named as in the class, with or without its "m" ("mWidth" or "width").
/// A layer is a number or a name. References are paths from the root, beginning with its name; "path#2" is the third
/// component of that kind there. Assets are named, or written in place as {"Type": {fields}}; a list may mix types.
///
/// With "template": "Model/Door.glb" a node begins as a copy of that template or model, and its "layer" holds for all
/// of the copy. Components of a type that it has, and children whose name or path ("Frame/Hinge") it has, are changed;
/// the others are added.
///
/// What is wrong gives one log line with file and place, and the rest still loads. Text that is no JSON gives null.
std::shared_ptr<Template> ReadTemplate(const std::shared_ptr<const Json>& json, const std::string& file,
                                       const AssetSource& assets);
std::shared_ptr<Template> ReadTemplate(std::string_view json, const std::string& file, const AssetSource& assets);

/// {"Type": {fields}}, for assets of registered types.
std::shared_ptr<Asset> ReadRecord(const std::shared_ptr<const Json>& json, const std::string& file,
                                  const AssetSource& assets);
std::shared_ptr<Asset> ReadRecord(std::string_view json, const std::string& file, const AssetSource& assets);

/// Reads one value of a registered type; false, with a log line, when it does not fit.
bool ReadValue(const Json& json, const struct ValueType& type, void* value, const std::string& place);

}  // namespace engine
