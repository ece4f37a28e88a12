/*
 * Sets up a game with a silent audio device, a SoundManager and its sources, for tests that judge
 * sounds by their loudness. A test fills the sound table with Rows, adds clips to the bundles,
 * plays something and lets time pass with Level, which returns what the device gave out last. The
 * scripts' callback notes the ends of lines, so that a test can read them among its calls.
 */
#pragma once

#include <cmath>

#include "client/sound/CutSceneVoices.h"
#include "client/sound/ScriptFunctions.h"
#include "client/sound/SoundManager.h"
#include "client/tables/Table.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioSource.h"
#include "tests/client/objects/Stage.h"

namespace client {

/// A game that plays sounds. Scripts note which lines have ended.
class SoundStage : public Stage {
protected:
    SoundStage() {
        const auto node = engine::NewNode("Sounds");
        // The sources go on the node before the manager, which is handed no list of them. The
        // first ones are the effect channels; the two behind them serve music and spoken lines.
        for (int i = 0; i < SoundManager::mSFXChannelsCount + 2; ++i)
            sources.push_back(node->Add<engine::AudioSource>());
        sounds = node->Add<SoundManager>();
        Register(*manager->Lua(), soundfunction);
        Run("function OnDialogSoundEndBack(tag) Note('end', tag - first) if answer then answer() end end");
        LuaCall::Init();
        // Tags run on from test to test. If NextTag gives 41, "first" becomes 42, and the first
        // sound of the test is noted as 0.
        Run("first = " + std::to_string(SoundManager::NextTag() + 1));
        log.Take();
    }
    ~SoundStage() override {
        CutSceneVoices::Current = nullptr;
        // Empty if the test has destroyed the node itself. Otherwise the switches go back on,
        // because they outlast the manager.
        if (!sounds) return;
        sounds->SetEnableBGM(true);
        sounds->SetEnableSFX(true);
    }

    /// Rows begin with "Id Type Volume", then whatever is not 0, such as "FadeInTime=0.5".
    void Rows(const std::string& rows) { Table::Sound.Parse(Text(rows)); }

    /// A clip that stands at one level.
    void AddClip(const std::string& path, float seconds, float level = 1) {
        // Level 1 is written as 16384, half of the 16-bit range, which leaves room for sounds that
        // add up.
        const auto count = static_cast<std::size_t>(std::lround(seconds * engine::AudioDevice::Frequency));
        bundles->assets[path] = std::make_shared<engine::AudioClip>(
            1, engine::AudioDevice::Frequency,
            std::vector<std::int16_t>(count, static_cast<std::int16_t>(std::lround(level * 16384))));
    }
    /// After so many seconds, in frames of 0.05 s, how loud it is; 1 is a clip of level 1 at full volume.
    float Level(float seconds) {
        for (int i = 0; i < std::lround(seconds / 0.05f); ++i) loop.Step(0.05f);
        // The factor 2 undoes the half range of the clips: level 1 at volume 0.5 is heard as 0.25
        // and returned as 0.5. Rounding to hundredths allows comparison with plain numbers.
        return std::round(speakers.Heard().back() * 2 * 100) / 100;
    }
    int Playing() const {
        return static_cast<int>(std::ranges::count_if(sources, [](const auto& source) { return source->IsPlaying(); }));
    }

    engine::AudioDevice speakers{loop, engine::AudioDevice::Output::Silent};
    std::vector<engine::Ref<engine::AudioSource>> sources;
    engine::Ref<SoundManager> sounds;

private:
    static std::string Text(const std::string& rows) {
        const std::vector<std::string> names = {"Id",
                                                "IsAccelerate",
                                                "FullPathName",
                                                "SoundType",
                                                "PanLevel",
                                                "Volume",
                                                "MinDistance",
                                                "Spread",
                                                "IsLoop",
                                                "Delay",
                                                "FadeInTime",
                                                "FadeOutTime",
                                                "CurMaxPlayingCount",
                                                "Priority"};
        // The types stand in the order of the names above, so a new column has to be added to
        // both.
        std::string text =
            "INT\tINT\tSTRING\tINT\tFLOAT\tFLOAT\tFLOAT\tFLOAT\tINT\tFLOAT\tFLOAT\tFLOAT\tINT\tINT\nnames\n";
        std::istringstream lines(rows);
        for (std::string line; std::getline(lines, line);) {
            std::istringstream words(line);
            // Nine is more than there are effect channels, so the limit for one sound matters only
            // where a row sets a lower one.
            std::map<std::string, std::string> cells{{"CurMaxPlayingCount", "9"}};
            words >> cells["Id"] >> cells["SoundType"] >> cells["Volume"];
            cells["FullPathName"] = "Sound/" + cells["Id"] + ".mp3";
            for (std::string word; words >> word;)
                cells[word.substr(0, word.find('='))] = word.substr(word.find('=') + 1);
            // Columns that the row leaves out become 0: "1 0 0.5 IsLoop=1" has a type of 0, a
            // volume of 0.5, a loop, and 0 for its delay and fades.
            for (const std::string& name : names)
                text += (cells[name].empty() ? "0" : cells[name]) + (name == names.back() ? "\n" : "\t");
        }
        return text;
    }
};

}  // namespace client
