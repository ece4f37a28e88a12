#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Template.h"

namespace engine {

class AnimationClip;
class Mesh;

/// A glTF file: a tree of nodes with renderers, and its clips.
class Model : public Template {
public:
    /// A binary or text file of glTF 2.0, with everything inside. Null, after one log line, when it is damaged.
    static std::shared_ptr<Model> Read(std::string_view bytes, const std::string& name) {
        return Prepare(bytes, name)();
    }
    /// Reads in two steps: any thread may read the file, the main thread makes the model, once.
    static std::function<std::shared_ptr<Model>()> Prepare(std::string_view bytes, const std::string& name);

    std::vector<std::shared_ptr<Mesh>> meshes;
    std::vector<std::shared_ptr<AnimationClip>> clips;
};

}  // namespace engine
