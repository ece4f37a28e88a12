#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"
#include "engine/object/Template.h"

namespace engine {

class AnimationClip;
class StateBehaviour;

/// The states of an animator and the transitions between them. Shared by its animators and never changed by them.
///
///     {"model": "Model/Anna.glb",
///      "parameters": {"skillid": 0, "Blend": 0.5, "armed": false, "hit": "trigger"},
///      "events": {"Slash": [[0.4, "OnAttackStartPoint", "0.1"]]},
///      "lookAt": {"body": ["Spine"], "head": ["Head"], "eyes": ["EyeL", "EyeR"]},
///      "layers": [{"name": "Base Layer", "lookAt": true, "start": "Idle",
///        "any": [{"to": "Hurt", "when": ["hit"], "fade": 0.1, "again": true}],
///        "states": {
///          "Idle": {"blend": "Blend", "clips": [[0, "Rest"], [1, "Guard"]],
///                   "next": [{"to": "Slash", "when": ["armed", "skillid > 0"]}]},
///          "Slash": {"clip": "Slash", "speed": 1.5, "next": [{"to": "Idle", "after": 0.9, "fade": 0.2}]},
///          "Hurt": {"clip": "Hurt", "loop": false, "behaviours": [{"OnPlayIdel": {}}], "next": [{"to": "Idle"}]}}}]}
///
/// Clips come from the model. Events are a time in seconds, an operation of some component beside the animator, and its
/// argument if it has one. A layer goes over those before it, with a "weight" of its own, and moves only what its clips
/// move. Transitions are looked at in their order, "any" first; all their conditions must hold: "armed", "!armed", or a
/// number compared by ==, !=, < or >. "after" counts runs of the clip; without conditions it is 1. "again" lets a
/// transition from any state begin the state anew that it leads to.
///
/// {"like": "Model/Anna.controller", "model": "Model/Ben.glb"} is another file with some parts changed.
class AnimatorController : public Asset {
public:
    enum class ParameterKind { Integer, Real, Switch, Trigger };
    struct Parameter {
        std::string name;
        ParameterKind kind = ParameterKind::Integer;
        double start = 0;
    };
    struct Condition {
        enum class Test { Equal, Unequal, Less, Greater };
        int parameter = 0;
        Test test = Test::Unequal;
        double value = 0;

        bool Holds(double current) const;
    };
    struct Transition {
        int to = 0;
        std::vector<Condition> when;
        float after = 0;
        /// Seconds of the cross-fade from the old state.
        float fade = 0;
        bool again = false;
    };
    struct Event {
        float seconds = 0;
        std::string operation;
        std::string argument;
    };
    struct Clip {
        std::shared_ptr<AnimationClip> clip;
        std::vector<Event> events;
    };
    struct State {
        struct Part {
            /// The value of the blending parameter at which only this clip is seen.
            double place = 0;
            int clip = 0;
        };
        std::string name;
        /// In the order of their places; without a parameter there is one at most.
        std::vector<Part> parts;
        /// The blending parameter; -1 for none.
        int blend = -1;
        float speed = 1;
        bool loops = true;
        std::vector<std::shared_ptr<StateBehaviour>> behaviours;
        std::vector<Transition> next;
    };
    struct Layer {
        std::string name;
        float weight = 1;
        /// Whether others may turn bones to a point after the pose.
        bool looksAt = false;
        int start = 0;
        std::vector<Transition> any;
        std::vector<State> states;

        /// -1 for none.
        int FindState(std::string_view name) const;
    };
    /// The bones that turn to what is looked at.
    struct LookAtBones {
        std::vector<std::string> body, head, eyes;
    };

    std::vector<Parameter> parameters;
    std::vector<Clip> clips;
    std::vector<Layer> layers;
    LookAtBones lookAt;

    /// A damaged part gives one log line with file and place, and the rest works. Throws when nothing is left.
    static std::shared_ptr<AnimatorController> Read(const Json& json, const std::string& file,
                                                    const AssetSource& assets);

    /// -1 for none.
    int FindParameter(std::string_view name) const;
    int FindLayer(std::string_view name) const;
};

}  // namespace engine
