/*
 * Shows one material in a window and writes edits of its shader and properties straight to it.
 * DrawMaterialField, called from other drawers, picks the material; Show makes it current and
 * drops what was worked out for the one before. OnGui then draws the window in each pass while
 * there is a current material. propertyDatas points into the lists of MaterialData and has to be
 * reset whenever the material or its shader changes.
 */
#include "client/inspector/MaterialViewer.h"

#include <algorithm>
#include <numeric>

#include "client/inspector/ColorViewer.h"
#include "client/inspector/TextureViewer.h"
#include "client/inspector/Utility.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/Material.h"
#include "engine/render/RenderDevice.h"

namespace client {

using namespace engine;

namespace {

/// The last one counts.
std::optional<int> IndexOf(const std::vector<std::string>& names, const std::string& name) {
    const auto found = std::find(names.rbegin(), names.rend(), name);
    if (found == names.rend()) return {};
    // For the names A, B, A and the name A, the reverse search stops at once; rend minus found is
    // 3, so the index is 2.
    return static_cast<int>(names.rend() - found) - 1;
}

/// Materials made at run time are named after their shader.
std::string NameOf(const Material& material) {
    return material.AssetName().empty() && material.GetShader() ? material.GetShader()->AssetName()
                                                                : material.AssetName();
}

/// Fits a size to the screen, but not below `Least`.
float Fit(float size, float screen) {
    constexpr float Least = 300, Margin = 30;
    // A size of 700 on a screen of 600 becomes 570. On a screen of 200 it becomes 300, since the
    // lower limit is applied last.
    return std::max(std::min(size, screen - Margin), Least);
}

}  // namespace

void MaterialViewer::DrawMaterialField(const std::shared_ptr<Material>& material) {
    if (!material) return gui::Label("null material", {}, Utility::YelloLabelStyle);
    if (!gui::Button(Format("{0} (Click to view)", {NameOf(*material)}), {}, Utility::ButtonStyle)) return;
    // A second click on the same material disables the viewer, and OnDisable lets the material go.
    if (material == current) return SetEnabled(false);
    SetEnabled(true);
    Show(material);
}

void MaterialViewer::Show(std::shared_ptr<Material> material) {
    current = std::move(material);
    // The number is part of the names of the colour fields, so a field of the new material differs
    // from the same property of the last one.
    ++currentNumber;
    propertyDatas = nullptr;
    if (!current) return;
    shaderName = current->GetShader() ? current->GetShader()->AssetName() : "";
    // A shader that is not in the list leaves the index as it was, while shaderName still shows
    // the real name.
    shaderIndex = IndexOf(MaterialData::Instance().shaderNames, shaderName).value_or(shaderIndex);
}

void MaterialViewer::OnStart() {
    constexpr int OwnWindow = 50220;
    if (!runtimeHierarchy) windowID = OwnWindow;
    colorViewer = GetNode().GetOrAdd<ColorViewer>();
    textureViewer = GetNode().GetOrAdd<TextureViewer>();
    // Both viewers start with the number of this window. Without a hierarchy, NumberWindows gives
    // them their own once they are enabled.
    colorViewer->windowID = textureViewer->windowID = windowID;
    colorViewer->SetEnabled(false);
    textureViewer->SetEnabled(false);
    const glm::vec2 screen = ScreenSize();
    // A screen 1200 wide gives 800; one 360 wide gives 240, which Fit raises to 300.
    windowPos.width = Fit(screen.x * 2 / 3, screen.x);
    windowPos.height = Fit(windowPos.height, screen.y);
}

void MaterialViewer::OnGui() {
    if (!current) return;
    // The window gives back its rectangle, which is kept for the next pass. The close button
    // inside may clear current, so nothing below uses it.
    windowPos = gui::Window(windowID, windowPos, NameOf(*current), Utility::DarkWindowStyle, true,
                            [this] { WindowMaterial(); });
    if (!runtimeHierarchy) NumberWindows();
}

void MaterialViewer::NumberWindows() {
    // Numbers go only to enabled viewers: from 50220, both get 50221 and 50222, while the texture
    // viewer alone gets 50221. The highest one is brought to the front.
    int last = windowID;
    if (colorViewer->Enabled()) colorViewer->windowID = ++last;
    if (textureViewer->Enabled()) textureViewer->windowID = ++last;
    if (last != windowID) gui::BringToFront(last);
}

void MaterialViewer::WindowMaterial() {
    DrawShader();
    // Comes after DrawShader, which may just have reset the pointer. A material without a shader
    // gives null again and shows no properties.
    if (!propertyDatas) propertyDatas = MaterialData::Instance().GetPropertyData(*current);
    // The list of shaders needs their place while it is open.
    if (propertyDatas && !shaderListPopup->IsExpand()) {
        // At least the title, the shader and the button below need the rest, however small buttons are elsewhere.
        const float rest = std::max(2 * Utility::buttonHeight + 45, 115.0f);
        // With buttons 50 high the rest is 145, which leaves 555 of a window 700 high.
        const gui::ScrollView view = Utility::BeginScrollView(scrollViewPos, {.height = windowPos.height - rest});
        for (const MaterialData::PropertyData& property : *propertyDatas) DrawProperty(property);
    }
    // Has to stay last: Show clears current, which the rows above use without a check.
    if (gui::Button("Close", {.at = Rect{15, windowPos.height - 40, windowPos.width - 30, 25}}, Utility::ButtonStyle))
        Show(nullptr);
}

void MaterialViewer::DrawShader() {
    const std::vector<std::string>& names = MaterialData::Instance().shaderNames;
    if (!shaderListPopup) {
        // Each entry of the popup stands for its own position in names, so the value that it gives
        // back can be used as an index there.
        std::vector<int> indices(names.size());
        std::iota(indices.begin(), indices.end(), 0);
        shaderListPopup.emplace(names, std::move(indices), 0);
    }
    // Its list comes and goes.
    const gui::Scope scope(0);
    const gui::Row row;
    gui::Label("Shader : ", {.width = 150}, Utility::YelloLabelStyle);
    gui::Label(shaderName.empty() ? "No shader selected!" : shaderName, {}, Utility::YelloLabelStyle);
    const int chosen = shaderListPopup->DrawPopup(shaderIndex);
    if (chosen == shaderIndex) return;
    const std::string& name = names[static_cast<std::size_t>(chosen)];
    const auto shader = MaterialData::FindShader(name);
    // Index and name are not touched yet, so after a failure the viewer still shows the shader
    // that the material really has.
    if (!shader) return LogError("There is no shader " + name);
    shaderIndex = chosen;
    shaderName = name;
    current->SetShader(shader);
    propertyDatas = nullptr;
}

void MaterialViewer::DrawProperty(const MaterialData::PropertyData& property) {
    const PropertyId id = property.propertyId;
    const gui::Row row;
    gui::Label(property.propertyName, {.width = 200}, Utility::WhiteLabelStyle);
    switch (property.propertyType) {
        case MaterialData::PropertyType::Color: {
            // For _Color and number 3 this is "_Color##Material3._Color".
            const std::string name = Format("{0}##Material{1}.{0}", {property.propertyName, currentNumber});
            const Color color = current->GetColor(id), edited = colorViewer->DrawColorField(name, color);
            // Here and below, the material is written only when the value differs, not in each
            // pass.
            if (edited != color) current->SetColor(id, edited);
            break;
        }
        case MaterialData::PropertyType::Vector: {
            const gui::Column column;
            const glm::vec4 vector = current->GetVector(id), edited = Utility::DrawVector4(vector);
            if (edited != vector) current->SetVector(id, edited);
            break;
        }
        case MaterialData::PropertyType::Float: {
            const float number = current->GetFloat(id), edited = Utility::FloatField(number);
            if (edited != number) current->SetFloat(id, edited);
            break;
        }
        // Textures are only shown; nothing is written back to the material.
        case MaterialData::PropertyType::Texture:
            textureViewer->DrawTextureField(current->GetTexture(id));
    }
}

}  // namespace client
