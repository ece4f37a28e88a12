/*
 * Implements the edit fields for numbers, text, vectors and popups. A number field turns its value
 * into text, lets the GUI edit that and parses the result; text that cannot be parsed leaves the
 * old value. Real numbers also need the text being typed, because a half-written number has no
 * value yet, so floatFieldStr and doubleFieldStr keep it between passes.
 */
#include <algorithm>
#include <cmath>
#include <limits>

#include "client/inspector/Popup.h"
#include "client/inspector/Utility.h"
#include "engine/base/Numbers.h"
#include "engine/text/Characters.h"

namespace client {
namespace {

using namespace engine;
using gui::Place;

template <class T, class Parse>
T WholeField(T value, const Place& place, const Parse& parse) {
    return parse(gui::TextField(ToText(std::int64_t{value}), place, Utility::TextFieldStyle)).value_or(value);
}

/// Reads a number, also one such as "1,000.5".
template <class T>
std::optional<T> ParseNumber(std::string text) {
    std::erase(text, ',');
    const auto number = ParseReal(text);
    // Larger numbers cannot be converted: 1e39 exceeds the largest float, about 3.4e38, and the
    // cast would be undefined.
    if (!number || std::abs(*number) > std::numeric_limits<T>::max()) return {};
    return static_cast<T>(*number);
}

/// Whether a text can be typed on as it is: another way to write the value, such as "1.0", or the beginning of a
/// number, such as "-" or "1e".
template <class T>
bool IsOnTheWay(const std::string& text, T value) {
    const auto number = ParseNumber<T>(text);
    // A readable text must equal the value, so for 1 "1.0" stays and "1.5" does not. An unreadable
    // one passes if a digit completes it: "-" becomes "-0" and "1e" becomes "1e0", but "abc0"
    // fails.
    return number ? *number == value : ParseNumber<T>(text + "0").has_value();
}

/// The text that was typed last into any field of a kind stays while it ends with a point.
template <class T>
T RealField(T value, std::string& typed, const Place& place) {
    const std::string text = ToText(value);
    // Typing a point after 1 leaves the value at 1, whose text has no point. Keeping "1." lets the
    // 5 of 1.5 follow; otherwise the field could fall back to "1".
    if (!typed.ends_with('.')) typed = text;
    // The typed text is shared by fields of a kind, so it is shown only where it contains the text
    // of this value: "1." does not appear in a field that holds 2.
    std::string shown = typed.find(text) != typed.npos ? typed : text;
    if (const auto own = gui::TypedText(); own && IsOnTheWay(*own, value)) shown = *own;
    const std::string edited = gui::TextField(shown, place, Utility::TextFieldStyle);
    // Returns the value itself and not its parsed text, so digits that the text may leave out are
    // not lost by looking at it.
    if (edited == shown) return value;
    typed = edited;
    return ParseNumber<T>(edited).value_or(value);
}

std::string floatFieldStr;
std::string doubleFieldStr;

template <class V>
V Components(V value) {
    constexpr const char* Names[] = {"X", "Y", "Z", "W"};
    for (int i = 0; i < value.length(); ++i) {
        const gui::Row row;
        gui::Label(Names[i], {.minWidth = 15}, Utility::LabelStyle);
        const Place place{.minWidth = Utility::smallFieldWidth};
        if constexpr (std::is_integral_v<typename V::value_type>)
            value[i] = Utility::IntField(value[i], place);
        else
            value[i] = Utility::FloatField(value[i], place);
    }
    return value;
}

}  // namespace

std::int32_t Utility::IntField(std::int32_t value, const Place& place) {
    return WholeField(value, place, ParseInt32);
}

std::int64_t Utility::LongField(std::int64_t value, const Place& place) {
    return WholeField(value, place, ParseInteger);
}

float Utility::FloatField(float value, const Place& place) {
    return RealField(value, floatFieldStr, place);
}

double Utility::DoubleField(double value, const Place& place) {
    return RealField(value, doubleFieldStr, place);
}

std::string Utility::DrawText(const std::string& text, const Place& place) {
    constexpr std::size_t Long = 60, TooLong = 15001;
    // A text has no more characters than bytes, so a short one needs no counting. 59 characters
    // get a single line, 60 to 15000 an area, and more just a notice, with the text returned
    // unchanged.
    const std::size_t count = text.size() < Long ? text.size() : CountCharacters(text);
    if (count < Long) return gui::TextField(text, place, TextFieldStyle);
    if (count < TooLong) return gui::TextArea(text, place, TextAreaStyle);
    gui::Label("String is too long for TextMesh Generator.", {}, LabelStyle);
    return text;
}

void Utility::DrawObjectField(const std::string& text, const Place& place) {
    gui::Label(text.empty() ? "null" : text, place, LabelStyle);
}

void Utility::DrawArea(const std::string& text, const Place& place) {
    // What the area returns is dropped, so the text cannot be changed here.
    gui::TextArea(text.empty() ? "null" : text, place, TextAreaStyle);
}

glm::ivec2 Utility::DrawVector2Int(glm::ivec2 value) {
    return Components(value);
}

glm::ivec3 Utility::DrawVector3Int(glm::ivec3 value) {
    return Components(value);
}

glm::vec2 Utility::DrawVector2(glm::vec2 value) {
    return Components(value);
}

glm::vec3 Utility::DrawVector3(glm::vec3 value) {
    return Components(value);
}

glm::vec4 Utility::DrawVector4(glm::vec4 value) {
    return Components(value);
}

glm::quat Utility::DrawQuaternion(glm::quat value) {
    return Components(value);
}

int Utility::DrawPopup(int lastSelected, const TypeInfo* enumType, const Place& place) {
    return Popup::GetPopup(enumType, lastSelected).DrawPopup(lastSelected, place);
}

int Utility::DrawLayerPopup(int lastSelected, const Place& place) {
    return Popup::GetLayerPopup(lastSelected).DrawPopup(lastSelected, place);
}

int Utility::DrawMaskPopup(int defaultSelected, const TypeInfo* enumType, const Place& place) {
    return MaskPopup::GetMaskPopup(enumType, defaultSelected).DrawPopup(defaultSelected, place);
}

int Utility::DrawLayerMaskPopup(int defaultLayer, const Place& place) {
    return MaskPopup::GetLayerMaskPopup(defaultLayer).DrawPopup(defaultLayer, place);
}

ByteColor Utility::ColorToColor32(Color color) {
    // Clamps first, then cuts off: 0.5 gives 127, and both 1 and 1.2 give 255.
    const auto byte = [](float part) { return static_cast<int>(std::clamp(part, 0.0f, 1.0f) * 255); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

}  // namespace client
