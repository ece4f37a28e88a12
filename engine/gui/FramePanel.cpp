/*
 * Smooths the frame time and shows it in a small ImGui window, above one line for each row of the
 * render pipeline's trace.
 */
#include "engine/gui/FramePanel.h"

#include <imgui.h>

#include "engine/render/RenderPipeline.h"
#include "engine/run/Clock.h"

namespace engine {

void FramePanel::OnGui() {
    // Slow enough to be read.
    mSeconds += (Time().unscaledDelta - mSeconds) * 0.05f;
    ImGui::SetNextWindowPos({10, 10}, ImGuiCond_FirstUseEver);
    if (ImGui::Begin("Frame", nullptr, ImGuiWindowFlags_AlwaysAutoResize)) {
        ImGui::Text("%.1f ms", mSeconds * 1000);
        for (const TraceRow& row : RenderPipeline::Current().Trace())
            ImGui::Text("%s: %s, %d", row.camera.c_str(), row.pass.c_str(), row.drawn);
    }
    // ImGui wants End after every Begin, even one that returned false for a collapsed window.
    ImGui::End();
}

}  // namespace engine
