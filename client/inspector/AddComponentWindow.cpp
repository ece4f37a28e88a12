/*
 * Draws a window in which the name of a type is entered and a component of that type is added to
 * the target node. Draw keeps the place that gui::Window returns, and DrawContent calls
 * AddNamedComponent, whose failures become warnings while the window stays open.
 */
#include "client/inspector/AddComponentWindow.h"

#include "client/inspector/DrawData.h"
#include "client/inspector/Utility.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"

namespace client {

using namespace engine;

void AddComponentWindow::Draw(int window) {
    addComponentWindowPos = gui::Window(window, addComponentWindowPos, "Add Component", Utility::DarkWindowStyle, true,
                                        [this] { DrawContent(); });
}

void AddComponentWindow::DrawContent() {
    {
        const gui::Row row;
        gui::Label("Component Name : ", {}, Utility::LabelStyle);
        addComponentStr = gui::TextField(addComponentStr, {}, Utility::TextFieldStyle);
    }
    if (gui::Button("Add Component", {}, Utility::ButtonStyle) && !addComponentStr.empty()) AddNamedComponent();
    constexpr float Edge = 8;
    const Rect window = gui::WindowPlace();
    const float height = gui::ControlHeight(Utility::ButtonStyle);
    // Measured from the bottom: in a window 200 high, a button of height 30 starts at 200 - 8 - 30
    // = 162.
    const Rect end{Edge, window.height - Edge - height, window.width - 2 * Edge, height};
    if (gui::Button("Close", {.at = end}, Utility::ButtonStyle)) Close();
}

void AddComponentWindow::AddNamedComponent() {
    const TypeInfo* type = GetTypeFrom(addComponentStr, true);
    if (!type) return LogWarning("Cannot find this component.");
    // An exception from Add ends here as a warning, so it cannot cut short the drawing of the
    // window.
    try {
        if (!addComponentTarget->Add(*type)) LogWarning(type->name + " cannot be made here.");
    } catch (...) {
        LogWarning(CaughtText());
    }
}

}  // namespace client
