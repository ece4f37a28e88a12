#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Ref.h"

namespace engine {
class CameraBrain;
class Node;
}  // namespace engine

namespace client {

class VirCamManager;

/// The main camera of a fight, and the second one of a split screen.
enum class VirCamType { ONE, TWO };

/// One of the two real cameras of a fight, with the sequence of virtual cameras that it shows.
class VirCamObj {
public:
    VirCamObj(VirCamManager& manager, VirCamType type) : mManager(manager), eType(type) {}

    /// The virtual camera that shows, if it still exists.
    engine::Ref<engine::Node> Current() const { return cur; }
    /// Whether that one has the name.
    bool Shows(std::string_view name) const;

    /// Whether the one with that name comes when its delay is over, or when the real camera is back.
    bool Waits(std::string_view name) const;

    /// Switches now, or when the delay is over. Whatever waits is forgotten. `blend` is a style and the seconds, such
    /// as "6;0.3"; the style -1 is the brain's own blend.
    void Play(engine::Ref<engine::Node> camera, float delay, std::string blend);
    /// Takes the present one out of the picture, and forgets what waits.
    void Stop();
    /// Once a frame.
    void Update();

    /// Sets the virtual camera that shows from the start.
    void Begin(engine::Ref<engine::Node> camera);
    /// Runs once, when the default camera shows the next time.
    void AddAction(std::function<void()> action) { mActions.push_back(std::move(action)); }

    /// Base cameras stay when scenes change.
    static bool CheckBaseCam(std::string_view name);
    /// Whether one of them shows, other than that of the last hit.
    bool CheckCurIsBaseCame() const;

private:
    void Play();
    /// Switches the present one off. What is no camera of a phase is destroyed.
    void Retire();
    void SetVirCamBlend(const std::string& name);
    engine::Ref<engine::CameraBrain> Brain();
    /// Switches a virtual camera on, on the layer that only this real camera follows.
    void Show(engine::Node& camera) const;
    void LookAtLastHit();

    VirCamManager& mManager;
    VirCamType eType;
    engine::Ref<engine::Node> cur, next;
    /// Of the next one, in seconds.
    float delay = 0;
    std::string setStr;
    engine::Ref<engine::CameraBrain> virCamBrain;
    std::vector<std::function<void()>> mActions;
};

}  // namespace client
