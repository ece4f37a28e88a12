#pragma once

#include <cstdint>
#include <string>

#include "client/inspector/MadeStyle.h"
#include "engine/gui/Controls.h"
#include "engine/object/Types.h"

namespace client {

/// The look of the inspector, and the fields in which it edits values. All of it is used in a GUI pass.
class Utility {
public:
    // Sizes, smaller on screens with few dots.
    static inline float buttonWidth = 300;
    static inline float buttonHeight = 50;
    static inline float smallFieldWidth = 200;
    /// Has the inspector log what fails while it reads and writes members.
    static bool DebugFlag() { return debugFlag; }
    static void SetDebugFlag(bool flag) { debugFlag = flag; }

    static MadeStyle LabelStyle, YelloLabelStyle, WhiteLabelStyle, BackgroundedWhiteLabelStyle, BlackLabelStyle;
    static MadeStyle TextFieldStyle, TextAreaStyle, ToggleStyle;
    static MadeStyle WindowStyle, DarkWindowStyle, GrayWindowStyle, WhiteWindowStyle, ResizeLine, BoxStyle;
    static MadeStyle ButtonStyle, InactivatedButtonStyle, InactivatedSelectedButtonStyle, SelectedButtonStyle;
    /// The GUI draws horizontal scroll bars like vertical ones.
    static MadeStyle VerticalScrollbarStyle, VerticalScrollbarThumbStyle;
    static MadeStyle HorizontalScrollbarStyle, HorizontalScrollbarThumbStyle;
    static MadeStyle ColorStyle, Line;

    static constexpr engine::Color LineColor{0.157f, 0.157f, 0.157f, 1};
    static std::shared_ptr<engine::Texture> CreateTextureInColour(engine::ByteColor color);
    /// Separates two parts of a panel.
    static void DrawLine(float height);
    static engine::gui::ScrollView BeginScrollView(glm::vec2& position, const engine::gui::Place& place = {});

    // Fields. Each shows a value and gives back the one to store: the old one while the text is no number.

    static std::int32_t IntField(std::int32_t value, const engine::gui::Place& place = {});
    static std::int64_t LongField(std::int64_t value, const engine::gui::Place& place = {});
    static float FloatField(float value, const engine::gui::Place& place = {});
    static double DoubleField(double value, const engine::gui::Place& place = {});
    static std::string DrawText(const std::string& text, const engine::gui::Place& place = {});
    /// Only shows it, or "null" when there is none.
    static void DrawObjectField(const std::string& text, const engine::gui::Place& place = {});
    static void DrawArea(const std::string& text, const engine::gui::Place& place = {});
    static glm::ivec2 DrawVector2Int(glm::ivec2 value);
    static glm::ivec3 DrawVector3Int(glm::ivec3 value);
    static glm::vec2 DrawVector2(glm::vec2 value);
    static glm::vec3 DrawVector3(glm::vec3 value);
    static glm::vec4 DrawVector4(glm::vec4 value);
    /// Edits the four numbers as they are stored.
    static glm::quat DrawQuaternion(glm::quat value);

    // Popups that choose one value of an enumeration, or one of the named layers; for a mask, several.

    static int DrawPopup(int lastSelected, const engine::TypeInfo* enumType, const engine::gui::Place& place = {});
    static int DrawLayerPopup(int lastSelected, const engine::gui::Place& place = {});
    static int DrawMaskPopup(int defaultSelected, const engine::TypeInfo* enumType,
                             const engine::gui::Place& place = {});
    static int DrawLayerMaskPopup(int defaultLayer, const engine::gui::Place& place = {});
    template <class T>
    static T DrawPopup(T lastSelected, const engine::gui::Place& place = {}) {
        return static_cast<T>(DrawPopup(static_cast<int>(lastSelected), engine::Types::All().Find(typeid(T)), place));
    }

    /// Truncated, as the colour picker counts.
    static engine::ByteColor ColorToColor32(engine::Color color);
    static engine::Color Color32ToColor(engine::ByteColor color) { return static_cast<engine::Color>(color); }
    static bool ContainsFlag(int flags, int flag) { return (flags & flag) != 0; }
    static int AddFlag(int flags, int flag) { return flags | flag; }
    static int RemoveFlag(int flags, int flag) { return flags & ~flag; }

private:
    static inline bool debugFlag = false;
};

}  // namespace client
