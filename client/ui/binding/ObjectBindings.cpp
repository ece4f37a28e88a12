#include "client/ui/binding/ObjectBindings.h"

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

/// The numbers of "1,2.5,3"; none in an empty text. Each is read when it is asked for: how many there are counts first.
class Numbers {
public:
    explicit Numbers(const std::string& text, char separator = ',') {
        if (!text.empty()) mParts = Split(text, separator);
    }
    std::size_t size() const { return mParts.size(); }
    /// Throws for a part that is no number.
    float operator[](std::size_t index) const {
        const auto number = ParseReal(mParts[index]);
        if (!number) throw FormatError("no number: " + mParts[index]);
        return static_cast<float>(*number);
    }

private:
    std::vector<std::string> mParts;
};

glm::vec3 Vector(const Numbers& numbers, std::size_t first = 0) {
    return {numbers[first], numbers[first + 1], numbers.size() > first + 2 ? numbers[first + 2] : 0};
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
    if (!value.IsSubValue()) {
        if (object.Active()) LuaBindManager::GameActiveFalse.push_back(object);
    } else {
        if (!object.Active()) LuaBindManager::GameActiveTrue.push_back(object);
        if (!std::exchange(value.binding.isShowed, true))
            LuaBindManager::PannleRefresh.push_back(object.GetAbove<WidgetPanel>());
    }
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
}

// Place.

void LogCount(const char* format, const Node& object, const BoundValue& value) {
    Logger::Error(format, object.Name(), value.Text());
}

void SetPosition(Node& object, const BoundValue& value) {
    const Numbers place(value.Text());
    if (place.size() == 0)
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
    const Numbers place(value.Text());
    switch (place.size()) {
        case 0:
            return object.SetLocalPosition(glm::vec3(0));
        case 2:
        case 3:
            return object.SetLocalPosition(Vector(place));
        case 4:
            return Move(object, {.to = Vector(place), .seconds = place[3]});
        case 5:
            return Move(object, {.to = Vector(place), .seconds = place[4], .jump = place[3]});
        case 6:
            if (place[3] != 1) return;
            return Move(object, {.to = Vector(place), .seconds = place[4], .ease = NodeTween::Ease::Overshoot});
        default:
            LogCount("TransformBinding:LocalPosition posError name={0},value={1}", object, value);
    }
}

void SetRotation(Node& object, const BoundValue& value) {
    const Numbers angles(value.Text());
    if (angles.size() == 0 || angles.size() == 3)
        object.SetLocalEuler(angles.size() == 0 ? glm::vec3(0) : Vector(angles));
    else
        LogCount("TransformBinding Rotation name={0},value={1}", object, value);
}

void SetScale(Node& object, const BoundValue& value) {
    const Numbers scale(value.Text());
    if (scale.size() == 4) Move(object, {.part = NodeTween::Part::Scale, .to = Vector(scale), .seconds = scale[3]});
    if (scale.size() == 2 || scale.size() == 3) object.SetLocalScale(Vector(scale));
}

void SetChildOrder(Node& object, const BoundValue& value) {
    const auto order = ParseInteger(value.Text());
    const int count = object.ChildCount();
    if (!order || count < 2 || object.Child(*order == 0 ? 0 : count - 1)->Name() == "0") return;
    for (int i = 0; i < count; ++i) {
        const auto child = object.FindPath(std::to_string(i));
        if (child) *order == 0 ? child->SetLastSibling() : child->SetFirstSibling();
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
    tween.GetNode().SetActive(true);
    tween.SetEnabled(true);
}

template <class Tween>
void SetEnds(Node& object, const BoundValue& value) {
    const Numbers ends(value.Text(), '|');
    if (ends.size() != 6) return;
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
             if (!duration) return LogError("TweenDuration DoChange parameter wrong type");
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
    const auto number = parts.size() > 1 ? ParseInt32(parts[1]) : std::nullopt;
    if (!number) throw FormatError("no number: " + text);
    animator.SetInteger(parts[0], *number);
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
    const Numbers parts(value.Text());
    if (parts.size() != 4) return Logger::Error("ParticleStartColorBinding 参数个数不对");
    const Color color{parts[0] / 255, parts[1] / 255, parts[2] / 255, parts[3] / 255};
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
