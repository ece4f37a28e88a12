/*
 * Measures what a short effect costs when Lua starts and stops it, against bare OpenAL calls for
 * an equal sound. The silent device comes first, since the OpenAL calls need a current context. A
 * bundle manager that answers from memory, the parsed sound table and the sound manager are in
 * place before the script runs. Both sides then work on the same samples.
 */
#include <AL/al.h>

#include "benchmarks/Road.h"
#include "client/core/GameSetting.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaManager.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Asset.h"
#include "client/sound/ScriptFunctions.h"
#include "client/sound/SoundManager.h"
#include "client/tables/Table.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioSource.h"
#include "engine/run/Loop.h"

using namespace client;
using namespace engine;

namespace {

/// Has one short effect in memory.
class OneSound : public MBundleManager {
public:
    // The callback runs before this returns and gets the same clip for each name, so no round
    // waits for a file.
    std::shared_ptr<vessa::Asset> LoadSync(std::string_view, Callback callback) override {
        callback(clip);
        return asset;
    }
    void Unload(std::string_view) override {}

    std::shared_ptr<AudioClip> clip = std::make_shared<AudioClip>(2, 44100, std::vector<std::int16_t>(8820));
    std::shared_ptr<vessa::Asset> asset = std::make_shared<vessa::Asset>();
};

const Roads sound("sound", [] {
    constexpr int count = 1000;
    Loop loop;
    const AudioDevice device(loop, AudioDevice::Output::Silent);
    const auto bundles = NewNode("Bundles")->Add<OneSound>();
    NewNode("Settings")->Add<GameSetting>()->assetBundleMode = false;
    Table::Sound.Parse("INT\nId\n1\t0\tSound/Click.wav\t3\t0\t1\t1\t0\t0\t0\t0\t0\t4\t128\n");
    const Ref<Node> node = NewNode("Sounds");
    for (int i = 0; i < 7; ++i) node->Add<AudioSource>();
    node->Add<SoundManager>();
    const auto scripts = NewNode("Scripts")->Add<LuaManager>();
    scripts->InitLua();
    Register(*scripts->Lua(), soundfunction);
    // Defined once, ahead of the timing, so that a round compiles no more than the short call. The
    // 1 given to PlaySound is the Id of the row parsed above.
    scripts->Lua()->DoString("function Play() for i = 1, " + std::to_string(count) +
                                 " do soundfunction.StopSound(soundfunction.PlaySound(1)) end end",
                             "benchmark");

    unsigned buffer = 0;
    alGenBuffers(1, &buffer);
    // OpenAL wants bytes: 8,820 samples of two bytes are 17,640, which is 4,410 stereo frames or a
    // tenth of a second.
    alBufferData(buffer, AL_FORMAT_STEREO16, bundles->clip->Samples().data(),
                 static_cast<int>(bundles->clip->Samples().size() * 2), 44100);
    Compare(
        "1,000 effects played by scripts, and stopped", "the same calls of the sound library",
        [&] { scripts->Lua()->DoString("Play()", "benchmark"); },
        [&] {
            for (int i = 0; i < count; ++i) {
                unsigned source = 0;
                alGenSources(1, &source);
                alSourcei(source, AL_BUFFER, static_cast<int>(buffer));
                alSourcef(source, AL_GAIN, 1);
                alSourcef(source, AL_PITCH, 1);
                alSourcei(source, AL_LOOPING, AL_FALSE);
                alSourcePlay(source);
                alSourceStop(source);
                alDeleteSources(1, &source);
            }
        });
    // OpenAL refuses to delete a buffer that a source still holds; the loop has deleted its
    // sources by now.
    alDeleteBuffers(1, &buffer);
});

}  // namespace
