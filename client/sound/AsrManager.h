#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class AudioSource;
}

namespace client {

/// Records voice messages and plays those that came, which chat messages name by keys. A message is 16-bit samples, low
/// byte first, 16,000 a second. While the player speaks, the game is silent; while a message plays, all other sounds.
class AsrManager : public engine::Component {
public:
    enum class eSoundRecordType { Requesting = -1, Normal, NoMicrophone, TooShort, TooLong };
    static constexpr int LengthSec = 32, frequency = 16000;
    static inline engine::Ref<AsrManager> Instance;

    /// Asks for the microphone when the player has not allowed it yet; then he has to press again.
    void OnClickStartButton();
    eSoundRecordType OnClickStopButton();
    /// The last recording; empty when there is none.
    std::string GetClipData() const;
    /// In whole seconds.
    float GetClipTime() const { return static_cast<float>(SpeakTime); }

    /// Plays what came from the server, and keeps it; a key that is known already does nothing.
    void AddSoundData(const std::string& key, const std::string& bytes);
    /// 0, or 1 when there is no message of that key, or not any more.
    int DoPlay(const std::string& key);
    void DoStop();
    /// 0, 1 without a microphone, or -1 without the permission, which is then asked for.
    int isMicOk();

    /// Sets the volume of the whole game; one that comes during a recording counts afterwards.
    static void SetGameVolume(float volume);

protected:
    void OnCreate() override;
    void OnStart() override { Instance = this; }
    void OnDestroy() override;

private:
    void recordAction();
    /// Stops the microphone; the game is heard again.
    void EndRecording();
    engine::Routine PlayToEnd();
    void EndPlay();

    /// Received clips, the oldest first, up to 64 MiB.
    std::map<std::string, std::string> soundContainer;
    std::deque<std::string> mKeys;
    std::size_t mBytes = 0;

    std::vector<std::int16_t> mClip;
    int SpeakTime = 0;
    /// A recording runs, and silences the game, which had this volume.
    bool bSend = false;
    float volume = 1;

    engine::Ref<engine::AudioSource> sound;
    float mLastTime = 0;
    engine::RoutineHandle mPlaying;

    BOOST_DESCRIBE_CLASS(AsrManager, (Component), (), (), ())
};

}  // namespace client
