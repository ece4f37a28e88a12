#include "client/ui/binding/ObjectBindings.h"

#include "client/tables/TableText.h"
#include "client/ui/binding/ComponentBinding.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "engine/animate/Animator.h"
#include "engine/animate/NodeTween.h"
#include "engine/base/Text.h"
#include "engine/math/Space.h"
#include "engine/object/Types.h"
#include "engine/render/ParticleSystem.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetPlaySound.h"
#include "engine/widget/WidgetTweens.h"

namespace client {

using namespace engine;

namespace {

using Parts = std::vector<std::string>;

/// Throws for a part that is no number.
glm::vec3 Vector(const Parts& parts, std::size_t first = 0) {
    return {StrictFloat(parts[first]), StrictFloat(parts[first + 1]),
            parts.size() > first + 2 ? StrictFloat(parts[first + 2]) : 0};
}

// Visibility.

constexpr const char* ByCell = "ModifyIndex";

/// Whether the value is the place of the list cell around the object, counted from 1.
bool IsPlaceOfCell(const Node& object, const BoundValue& value) {
    const auto cell = object.GetAbove<LuaBindIndex>();
    return cell && value.Int() == cell->GetIndex() + 1;
}

void Show(Node& object, const BoundValue& value, bool isShown) {
    object.SetActive(isShown);
    value.ResetLayout();
}

/// Waits for the end of the batch, so that an object is switched once however many values change.
void SubEnable(Node& object, const BoundValue& value) {
    if (value.binding.SubValues().contains(ByCell)) return Show(object, value, IsPlaceOfCell(object, value));
    value.ResetLayout();
    const bool isShown = value.IsSubValue();
    if (object.Active() != isShown) LuaBindManager::ShowLater(value.binding, isShown);
    if (isShown && !std::exchange(value.binding.isShowed, true))
        LuaBindManager::PannleRefresh.push_back(object.GetAbove<WidgetPanel>());
}

void SubNotEnable(Node& object, const BoundValue& value) {
    // The stacks around a cell stay as they are.
    if (value.binding.SubValues().contains(ByCell)) return object.SetActive(!IsPlaceOfCell(object, value));
    Show(object, value, !value.IsSubValue());
}

void EnableComponent(Node& object, const BoundValue& value) {
    const auto* text = std::get_if<std::string>(&value.raw);
    for (const auto& component : object.Components()) {
        const TypeInfo* type = Types::All().Of(*component);
        if (!type || type->SimpleName() != value.binding.FormatStr()) continue;
        return component->SetEnabled(text && Lower(*text) == "true");
    }
    throw FormatError("no such component: " + value.binding.FormatStr());
}

// Place.

void LogCount(const char* format, const Node& object, const BoundValue& value) {
    Logger::Error(format, object.Name(), value.Text());
    value.binding.LogRefusal();
}

void SetPosition(Node& object, const BoundValue& value) {
    const Parts place = value.Parts();
    if (place.empty())
        object.SetLocalPosition(glm::vec3(0));
    else if (place.size() == 2 || place.size() == 3)
        object.SetPosition(Vector(place));
    else
        LogCount("TransformBinding:Position posError name={0},value={1}", object, value);
}

/// Windows move while the game stands still.
void Move(Node& object, NodeTween tween) {
    tween.inRealTime = true;
    Animate(object, std::move(tween));
}

void SetLocalPosition(Node& object, const BoundValue& value) {
    const Parts place = value.Parts();
    switch (place.size()) {
        case 0:
            return object.SetLocalPosition(glm::vec3(0));
        case 2:
        case 3:
            return object.SetLocalPosition(Vector(place));
        case 4:
            return Move(object, {.to = Vector(place), .seconds = StrictFloat(place[3])});
        case 5:
            return Move(object, {.to = Vector(place), .seconds = StrictFloat(place[4]), .jump = StrictFloat(place[3])});
        case 6:
            if (StrictFloat(place[3]) != 1) return;
            return Move(object,
                        {.to = Vector(place), .seconds = StrictFloat(place[4]), .ease = NodeTween::Ease::Overshoot});
        default:
            LogCount("TransformBinding:LocalPosition posError name={0},value={1}", object, value);
    }
}

void SetRotation(Node& object, const BoundValue& value) {
    const Parts angles = value.Parts();
    if (angles.empty() || angles.size() == 3)
        object.SetLocalEuler(angles.empty() ? glm::vec3(0) : Vector(angles));
    else
        LogCount("TransformBinding Rotation name={0},value={1}", object, value);
}

void SetScale(Node& object, const BoundValue& value) {
    if (value.IsBlank()) return;
    const Parts scale = value.Parts();
    if (scale.size() < 2 || scale.size() > 4) throw FormatError("2 to 4 values are needed: " + value.Text());
    if (scale.size() < 4) return object.SetLocalScale(Vector(scale));
    Move(object, {.part = NodeTween::Part::Scale, .to = Vector(scale), .seconds = StrictFloat(scale[3])});
}

void SetChildOrder(Node& object, const BoundValue& value) {
    if (value.IsBlank()) return;
    const int order = StrictInt(value.Text()), count = object.ChildCount();
    if (count < 2 || object.Child(order == 0 ? 0 : count - 1)->Name() == "0") return;
    for (int i = 0; i < count; ++i) {
        const auto child = object.FindPath(std::to_string(i));
        if (child) order == 0 ? child->SetLastSibling() : child->SetFirstSibling();
    }
}

const BindingClass<Node> TransformBinding = {
    "TransformBinding",
    {
        // True shows the object, anything else hides it
        {"Enable", [](Node& object, const BoundValue& value) { Show(object, value, value.IsTrue()); }},
        // True hides the object, anything else shows it
        {"NotEnable", [](Node& object, const BoundValue& value) { Show(object, value, !value.IsTrue()); }},
        // Shows the object for the values in `subValue`; `ModifyIndex` there stands for the number of its list cell,
        // from 1
        {"SubEnable", SubEnable},
        // Hides the object for the values in `subValue`; `ModifyIndex` there stands for the number of its list cell,
        // from 1
        {"SubNotEnable", SubNotEnable},
        // x,y[,z] in the world; an empty text puts it at 0,0,0 in what it stands in
        {"Position", SetPosition},
        // x,y[,z]; x,y,z,seconds glides there; x,y,z,power,seconds jumps; x,y,z,1,seconds,0 overshoots
        {"LocalPosition", SetLocalPosition},
        // Degrees: x,y,z
        {"Rotation", SetRotation},
        // x,y[,z]; x,y,z,seconds changes it slowly
        {"Scale", SetScale},
        // 0 sorts children named 0, 1, 2 and so on upwards, another number downwards
        {"ChildOrder", SetChildOrder},
        // True switches on the component that `formatStr` names, anything else switches it off
        {"Component", EnableComponent},
    },
};

// Tweens: all of the object.

template <class Action>
void ForTweens(const Node& object, const Action& action) {
    for (const auto& tween : object.GetAll<WidgetTweener>()) action(*tween);
}

void PlayFromStart(WidgetTweener& tween) {
    tween.ResetPlay();
    tween.SetEnabled(true);
    // Last: scripts that hear of it may stop the tween again.
    tween.GetNode().SetActive(true);
}

template <class Tween>
void SetEnds(Node& object, const BoundValue& value) {
    const Parts ends = value.ExactParts(6, '|');
    if (ends.empty()) return;
    for (const auto& tween : object.GetAll<Tween>()) {
        tween->from = Vector(ends);
        tween->to = Vector(ends, 3);
    }
}

const BindingClass<Node> TweenBinding = {
    "TweenBinding",
    {
        // True plays all its tweens from the start, anything else stops them
        {"Tween",
         [](Node& object, const BoundValue& value) {
             const bool isPlayed = value.Flag();
             ForTweens(object, [&](WidgetTweener& tween) {
                 if (isPlayed) return PlayFromStart(tween);
                 tween.SetEnabled(false);
                 tween.ResetForPlay();
             });
         }},
        // True puts all its tweens back to their start
        {"TweenReset",
         [](Node& object, const BoundValue& value) {
             if (!value.Flag()) return;
             ForTweens(object, [](WidgetTweener& tween) {
                 tween.SetEnabled(false);
                 tween.SetCurrentValueFrom();
             });
         }},
        // seconds, for all its tweens
        {"TweenDuration",
         [](Node& object, const BoundValue& value) {
             const auto duration = ParseReal(BaseBinding::TextOf(value.Evaluated()));
             if (!duration) {
                 LogError("TweenDuration DoChange parameter wrong type");
                 return value.binding.LogRefusal();
             }
             ForTweens(object, [&](WidgetTweener& tween) { tween.duration = static_cast<float>(*duration); });
         }},
        // True plays all its tweens back from their end
        {"TweenReverse",
         [](Node& object, const BoundValue& value) {
             if (!value.Flag()) return;
             ForTweens(object, [](WidgetTweener& tween) {
                 tween.SetCurrentValueTo();
                 tween.SetTweenFactor(1);
                 tween.PlayReverse();
                 tween.GetNode().SetActive(true);
             });
         }},
        // True puts all its tweens at their end
        {"TweenSetToEnd",
         [](Node& object, const BoundValue& value) {
             if (!value.Flag()) return;
             ForTweens(object, [](WidgetTweener& tween) {
                 tween.SetCurrentValueTo();
                 tween.SetEnabled(false);
             });
         }},
        // From and to of its WidgetTweenPosition: x|y|z|x|y|z
        {"TweenPostionSet", SetEnds<WidgetTweenPosition>},
        // From and to of its WidgetTweenScale: x|y|z|x|y|z
        {"TweenScaleSet", SetEnds<WidgetTweenScale>},
        // From and to of its WidgetTweenRotation: x|y|z|x|y|z
        {"TweenRotationSet", SetEnds<WidgetTweenRotation>},
        // Changes nothing
        {"TweenRedChannelSet", [](Node&, const BoundValue&) {}},
        // Changes nothing
        {"TweenSetFrom2Cur", [](Node&, const BoundValue&) {}},
    },
};

const BindingClass<Node> SpecailTweenBinding = {
    "SpecailTweenBinding",
    {
        // True plays all its tweens from the start but those of the colour, anything else stops them all
        {"SpecailTween",
         [](Node& object, const BoundValue& value) {
             const bool isPlayed = value.Flag();
             ForTweens(object, [&](WidgetTweener& tween) {
                 if (!isPlayed)
                     tween.SetEnabled(false);
                 else if (!dynamic_cast<WidgetTweenColor*>(&tween))
                     PlayFromStart(tween);
             });
         }},
    },
};

// Animators.

void SetAnimatorParam(Animator& animator, const BoundValue& value) {
    const std::string text = BaseBinding::TextOf(value.Evaluated());
    if (text.empty()) return;
    const auto parts = Split(text, ',');
    if (parts.size() < 2) throw FormatError("2 values are needed: " + text);
    animator.SetInteger(parts[0], StrictInt(parts[1]));
}

const BindingClass<Animator> AnimatorBinding = {
    "AnimatorBinding",
    {
        // parameter,number
        {"SetAnimatorParam", SetAnimatorParam},
    },
};

// Particles and sounds.

void SetStartColor(Node& object, const BoundValue& value) {
    const Parts parts = value.Parts();
    if (parts.size() != 4) {
        Logger::Error("ParticleStartColorBinding 参数个数不对");
        return value.binding.LogRefusal();
    }
    const auto part = [&](std::size_t i) { return StrictFloat(parts[i]) / 255; };
    const Color color{part(0), part(1), part(2), part(3)};
    for (const auto& system : object.GetAllBelow<ParticleSystem>(Search::All)) {
        system->startColor = color;
        for (Particle& particle : system->Particles()) particle.startColor = color;
    }
}

const BindingClass<ParticleSystem> ParticleBinding = {
    "ParticleSystem",
    {
        // Any value plays it
        {"ParticleSystemPlay", [](ParticleSystem& system, const BoundValue&) { system.Play(); }},
    },
};

const BindingClass<Node> ParticleObjectBinding = {
    "ParticleBindong",
    {
        // True or 1 plays all particles in it from the start, anything else stops them
        {"ParticlePlay",
         [](Node& object, const BoundValue& value) {
             const bool isPlayed = value.Flag() || value.Int() == 1;
             for (const auto& system : object.GetAllBelow<ParticleSystem>()) {
                 system->Stop();
                 if (isPlayed) system->Play();
             }
         }},
        // True stops all particles in it for a while, anything else lets them go on
        {"ParticlePause",
         [](Node& object, const BoundValue& value) {
             const bool isPaused = value.Flag();
             for (const auto& system : object.GetAllBelow<ParticleSystem>())
                 isPaused ? system->Pause() : system->Play();
         }},
        // red,green,blue,alpha of all particles in it, from 0 to 255
        {"ParticleStartColor", SetStartColor},
    },
};

const BindingClass<WidgetPlaySound> UIPlaySoundBinding = {
    "UIPlaySoundBinding",
    {
        // A sound to play now, by its id
        {"UISoundId",
         [](WidgetPlaySound& sound, const BoundValue& value) {
             sound.PlaySoundById(BaseBinding::GetValueInt(value.Evaluated()));
         }},
    },
};

}  // namespace

void ProvideObjectBindings() {
    Provide(TransformBinding);
    Provide(TweenBinding);
    Provide(SpecailTweenBinding);
    Provide(AnimatorBinding);
    Provide(ParticleBinding);
    Provide(ParticleObjectBinding);
    Provide(UIPlaySoundBinding);
}

}  // namespace client
