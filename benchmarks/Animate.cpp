#include "benchmarks/Road.h"
#include "engine/animate/Animator.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

constexpr int Characters = 200, Bones = 40, Layers = 3, Keys = 16;

/// Turns all bones of a character.
std::shared_ptr<AnimationClip> MakeClip(float seed) {
    auto clip = std::make_shared<AnimationClip>();
    clip->length = 1;
    for (int bone = 0; bone < Bones; ++bone) {
        AnimationClip::Track track{.node = "Bone" + std::to_string(bone), .part = AnimationClip::Part::Rotation};
        for (int key = 0; key < Keys; ++key) {
            const glm::quat turn = FromAxis(20 * std::sin(seed + float(bone * key)), {1, 0, 0});
            track.times.push_back(float(key) / (Keys - 1));
            track.values.push_back({turn.x, turn.y, turn.z, turn.w});
        }
        clip->tracks.push_back(std::move(track));
    }
    return clip;
}

const Roads animators("animators", [] {
    Loop loop;
    const auto controller = std::make_shared<AnimatorController>();
    for (int layer = 0; layer < Layers; ++layer) {
        controller->clips.push_back({MakeClip(float(layer))});
        AnimatorController::State state{.name = "Move"};
        state.parts.push_back({.clip = layer});
        controller->layers.push_back({.name = "Layer", .weight = layer ? 0.5f : 1, .states = {std::move(state)}});
    }
    std::vector<ClipBinding> bindings;
    for (int i = 0; i < Characters; ++i) {
        const Ref<Node> character = NewNode("Character");
        for (int bone = 0; bone < Bones; ++bone) NewNode("Bone" + std::to_string(bone), character);
        character->Add<Animator>()->SetController(controller);
        for (const auto& clip : controller->clips) bindings.emplace_back(clip.clip, *character);
    }
    loop.Step(0.01f);
    float time = 0;
    Compare(
        "200 animators with 40 bones and 3 layers", "a plain loop that puts the same clips on the same nodes",
        [&] { loop.GetWorld().Run(Hook::Animate); },
        [&] {
            time = std::fmod(time + 0.01f, 1.0f);
            for (const ClipBinding& binding : bindings) binding.Apply(time);
        });
});

}  // namespace
