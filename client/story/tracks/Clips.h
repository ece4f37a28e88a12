#pragma once

#include <memory>
#include <span>
#include <string>

#include "client/core/Logger.h"
#include "engine/cinema/Director.h"
#include "engine/cinema/Track.h"
#include "engine/math/Types.h"

namespace client {

/// A clip that is nothing but the values of its behaviour: each playing gets a copy. Those that blend fade into each
/// other where they overlap. A behaviour may have a `Mistake()`, which tells the log what is wrong with its values.
template <class T, bool blends = false>
class ClipOf : public engine::TrackClip {
public:
    using Behaviour = T;
    Behaviour data;

    bool CanBlend() const override { return blends; }
    std::shared_ptr<engine::ClipBehaviour> MakeBehaviour() const override {
        if constexpr (requires { data.Mistake(); })
            if (const std::string mistake = data.Mistake(); !mistake.empty())
                Logger::Error("{0}: {1}", Description(), mistake);
        return std::make_shared<Behaviour>(data);
    }

private:
    BOOST_DESCRIBE_CLASS(ClipOf, (TrackClip), (data), (), ())
};

/// Acts once, when its clip is first seen while time passes: not while the cut-scene stands still.
class OnceBehaviour : public engine::ClipBehaviour {
public:
    void OnProcess(const engine::ClipFrame& frame) final {
        if (clipPlayed || frame.weight <= 0 || frame.director.speed <= 0) return;
        clipPlayed = true;
        Act(frame);
    }

protected:
    virtual void Act(const engine::ClipFrame& frame) = 0;

    /// Set once the clip has acted; a clip that resets it acts again when time comes to it again.
    bool clipPlayed = false;
};

/// A track whose clips are put together by a mixer of that class; unless `worksEmpty`, not without any clip. A mixer
/// that needs a node of some kind has a static `Fits(node)`.
template <class Mixer, bool worksEmpty = true>
class TrackWith : public engine::Track {
public:
    std::shared_ptr<engine::TrackMixer> MakeMixer() const override {
        if (!worksEmpty && Clips().empty()) return nullptr;
        return std::make_shared<Mixer>();
    }
    bool Fits([[maybe_unused]] engine::Ref<engine::Node> node) const override {
        if constexpr (requires { Mixer::Fits(node); }) return Mixer::Fits(node);
        return true;
    }

private:
    BOOST_DESCRIBE_CLASS(TrackWith, (Track), (), (), ())
};

/// Calls `add(behaviour, weight)` for the clips of that kind among those that a mixer gets.
template <class Behaviour, class Add>
void ForEach(std::span<const engine::MixerInput> clips, const Add& add) {
    for (const engine::MixerInput& clip : clips)
        if (const auto* behaviour = dynamic_cast<const Behaviour*>(&clip.behaviour)) add(*behaviour, clip.weight);
}

inline engine::Color AddWeighted(engine::Color sum, engine::Color color, float weight) {
    return {sum.r + weight * color.r, sum.g + weight * color.g, sum.b + weight * color.b, sum.a + weight * color.a};
}

}  // namespace client
