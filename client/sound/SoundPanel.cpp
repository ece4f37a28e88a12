/*
 * Draws a window for trying out sounds: it shows the volume and place of each audio source, the
 * weights of the speaker's mouth layers, and a list of the table's rows, where a click plays one.
 * Everything is read anew from SoundManager, LipMgr and the scene while the window is drawn, so
 * the panel itself keeps no state.
 */
#include "client/sound/SoundPanel.h"

#include <imgui.h>

#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/sound/LipMgr.h"
#include "client/sound/SoundManager.h"
#include "client/tables/Table.h"
#include "engine/animate/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Format.h"
#include "engine/gui/Gui.h"
#include "engine/object/Node.h"

namespace client {
namespace {

// In the order in which GetAll gives the sources; ShowSources counts through both together, so an
// added source needs a name here.
constexpr const char* Sources[] = {"effect 1", "effect 2", "effect 3", "effect 4", "effect 5", "music", "speech"};

ObjBaseEx* FindSpeaker() {
    ObjBaseEx* speaker = nullptr;
    ObjManagerEx::Instance().GetObjs().ForEach([&](ObjBaseEx& object) {
        if (!speaker) speaker = &object;
    });
    return speaker;
}

void ShowRows(SoundManager& sounds, const ObjBaseEx* speaker) {
    for (const auto& row : Table::Sound.Rows()) {
        // ImGui tells entries apart by their labels, so the id in front keeps rows with the same
        // path separate.
        const std::string label = std::to_string(row->Id) + "  " + row->FullPathName;
        if (ImGui::Selectable(engine::Gui::Current().Text(label)))
            sounds.PlaySound(row->Id, speaker ? speaker->GetObjId() : 0);
    }
}

void ShowBar(const char* name, float share, const char* text = "") {
    ImGui::ProgressBar(share, {170, 0}, text);
    ImGui::SameLine();
    ImGui::TextUnformatted(name);
}

/// The bar is the volume, the text the place in the clip.
void ShowSources(const SoundManager& sounds) {
    int number = 0;
    for (const auto source : sounds.GetNode().GetAll<engine::AudioSource>()) {
        const bool isPlaying = source->IsPlaying();
        const std::string time = isPlaying ? engine::Format("{0:F1} s", {source->PlayTime()}) : "";
        ShowBar(Sources[number++], isPlaying && !source->mute ? source->volume : 0, time.c_str());
    }
}

void ShowMouth() {
    const auto speaker = LipMgr::Instance().Speaker();
    for (const char* vowel : LipMgr::VowelList)
        ShowBar(vowel, speaker ? speaker->LayerWeight(speaker->LayerIndex(vowel)) : 0);
}

}  // namespace

void SoundPanel::OnGui() {
    if (!SoundManager::Instance) return;
    const ObjBaseEx* speaker = FindSpeaker();
    ImGui::SetNextWindowPos({10, 60}, ImGuiCond_FirstUseEver);
    ImGui::SetNextWindowSize({330, 620}, ImGuiCond_FirstUseEver);
    if (ImGui::Begin("Sounds")) {
        ShowSources(*SoundManager::Instance);
        ImGui::Separator();
        ShowMouth();
        ImGui::Separator();
        if (ImGui::BeginChild("Rows")) ShowRows(*SoundManager::Instance, speaker);
        // ImGui wants EndChild and End even when the Begin before them returned false, so both
        // stand outside the tests.
        ImGui::EndChild();
    }
    ImGui::End();
}

}  // namespace client
