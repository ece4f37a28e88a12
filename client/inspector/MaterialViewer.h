#pragma once

#include <memory>
#include <optional>
#include <string>

#include "client/inspector/MaterialData.h"
#include "client/inspector/Popup.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/object/Ref.h"

namespace client {

class ColorViewer;
class RuntimeHierarchy;
class TextureViewer;

/// Shows a material in a window of its own, where its shader and the values of its properties can be changed.
class MaterialViewer : public engine::Component {
public:
    /// Without an inspector it takes a number of its own, and the two behind it for the windows that it opens.
    int windowID = 0;
    engine::Ref<RuntimeHierarchy> runtimeHierarchy;

    /// A button that opens the window with this material, and closes it when it shows that already.
    void DrawMaterialField(const std::shared_ptr<engine::Material>& material);

protected:
    void OnStart() override;
    void OnGui() override;
    void OnDisable() override { Show(nullptr); }

private:
    void Show(std::shared_ptr<engine::Material> material);
    void WindowMaterial();
    void DrawShader();
    void DrawProperty(const MaterialData::PropertyData& property);
    void NumberWindows();

    engine::Rect windowPos{15, 15, 500, 700};
    std::shared_ptr<engine::Material> current;
    /// Tells its colours from those of others.
    int currentNumber = 0;
    std::string shaderName;
    /// Null until they are needed.
    const std::vector<MaterialData::PropertyData>* propertyDatas = nullptr;
    /// Made at its first use.
    std::optional<Popup> shaderListPopup;
    int shaderIndex = 0;
    glm::vec2 scrollViewPos{0};
    engine::Ref<ColorViewer> colorViewer;
    engine::Ref<TextureViewer> textureViewer;

    BOOST_DESCRIBE_CLASS(MaterialViewer, (Component), (windowID, runtimeHierarchy), (), ())
};

}  // namespace client
