#pragma once

#include <memory>
#include <string>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Material;
}

namespace client {

class RuntimeHierarchy;

/// Shows a material in a window of its own, where its shader and the values of its properties can be changed.
class MaterialViewer : public engine::Component {
public:
    /// Without an inspector it takes a number of its own, and the two behind it for the windows that it opens.
    int windowID = 0;
    engine::Ref<RuntimeHierarchy> runtimeHierarchy;

    /// A button that opens the window with this material, and closes it when it shows that already.
    void DrawMaterialField(const std::shared_ptr<engine::Material>& material);

private:
    BOOST_DESCRIBE_CLASS(MaterialViewer, (Component), (windowID, runtimeHierarchy), (), ())
};

}  // namespace client
