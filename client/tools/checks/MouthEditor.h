#pragma once

#include <map>
#include <string>

#include "engine/object/Component.h"

namespace engine {
class Animator;
class AudioSource;
}  // namespace engine

namespace client {

/// A shape of the mouth and how long it stays, in milliseconds.
struct AnimatorActionData {
    float time = 0;
    int id = 0;
    BOOST_DESCRIBE_CLASS(AnimatorActionData, (), (time, id), (), ())
};

/// Plays typed mouth shapes to a sound, such as "100,100|250,101|80,103" for a closed mouth, an "a" and a "u". The key
/// A begins, B halves the speed of the animator and C doubles it. A shape of 0 ms stays.
class MouthEditor : public engine::Component {
public:
    engine::Ref<engine::AudioSource> curAudioSource;
    engine::Ref<engine::Animator> ani;
    std::string playData;
    /// The shapes in their order; keys count from 1.
    std::map<int, AnimatorActionData> Data;
    /// -1 while nothing plays.
    int CurIndex = -1;
    /// The rest of the present shape's time.
    float Duration = 0;

    void Init();

protected:
    void OnFrame() override;

private:
    void ReadData();
    /// Fades to the shape where there is time for it.
    void Show(const AnimatorActionData& shape, bool mayFade);
    void ShowNext();

    BOOST_DESCRIBE_CLASS(MouthEditor, (Component), (curAudioSource, ani, playData, Data, CurIndex, Duration, Init), (),
                         ())
};

}  // namespace client
