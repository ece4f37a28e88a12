/*
 * Steps through mouth shapes with a countdown in milliseconds. Init parses playData into Data and
 * shows entry 1; OnFrame lowers Duration by the time of the frame, and ShowNext moves on when it
 * is used up, until no entry is left and the mouth closes.
 */
#include "client/tools/checks/MouthEditor.h"

#include "engine/animate/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr int MouthLayer = 3;
constexpr const char* MouthParameter = "mouthtype";
constexpr int ClosedMouth = 100;
constexpr float ShortestFade = 99;

/// The state of the mouth layer for a shape; empty for an unknown id.
const char* StateOf(int id) {
    static constexpr const char* names[] = {"mouthidle", "a", "i", "u", "e", "o"};
    // Id 103 gives index 3, "u"; 99 gives -1 and 106 gives 6, both outside the array.
    const int index = id - ClosedMouth;
    return index >= 0 && index < static_cast<int>(std::size(names)) ? names[index] : "";
}

}  // namespace

void MouthEditor::Init() {
    ani->SetLayerWeight(MouthLayer, 1);
    if (playData.empty()) return engine::LogInfo("填时间参数");
    ReadData();
    // Without a usable piece there is no key 1, and the `at` below would throw.
    if (Data.empty()) return;
    curAudioSource->Play();
    CurIndex = 1;
    Show(Data.at(1), true);
}

void MouthEditor::ReadData() {
    Data.clear();
    for (const std::string& piece : engine::Split(playData, '|')) {
        const auto parts = engine::Split(piece, ',');
        // A skipped piece uses up no key, so the keys stay without gaps, as ShowNext needs when it
        // looks for CurIndex + 1.
        if (parts.size() < 2) continue;
        const int key = static_cast<int>(Data.size()) + 1;
        Data[key] = {static_cast<float>(engine::ParseReal(parts[0]).value_or(0)),
                     engine::ParseInt32(parts[1]).value_or(0)};
    }
}

void MouthEditor::Show(const AnimatorActionData& shape, bool mayFade) {
    Duration = shape.time;
    // 250 ms become a fade of 0.25 s, while 80 ms are too short and the shape is set through the
    // parameter.
    if (mayFade && Duration >= ShortestFade)
        ani->CrossFade(StateOf(shape.id), Duration / 1000, MouthLayer);
    else
        ani->SetInteger(MouthParameter, shape.id);
}

void MouthEditor::OnFrame() {
    const auto isPressed = [](char key) { return engine::Input::Current().IsPressed(engine::Key(key)); };
    if (isPressed('a')) {
        curAudioSource->Play();
        Init();
    } else if (isPressed('b')) {
        ani->speed *= 0.5f;
    } else if (isPressed('c')) {
        ani->speed *= 2;
    } else if (CurIndex != -1 && Duration != 0) {
        Duration -= engine::Time().delta * 1000;
        if (Duration <= 0) ShowNext();
    }
}

void MouthEditor::ShowNext() {
    const auto next = Data.find(CurIndex + 1);
    if (next == Data.end()) {
        // Stops the countdown in OnFrame until Init runs again.
        CurIndex = -1;
        ani->SetInteger(MouthParameter, ClosedMouth);
        return;
    }
    // A repeated shape is not faded into itself. The comparison needs the old CurIndex, so the
    // increment comes last.
    Show(next->second, next->second.id != Data[CurIndex].id);
    ++CurIndex;
}

}  // namespace client
