#pragma once

#include "engine/object/Node.h"
#include "engine/widget/WidgetTweener.h"

namespace engine {

/// A tween of one kind of value. Its curve may carry it beyond both ends.
template <class T>
class WidgetValueTween : public WidgetTweener {
public:
    T from{};
    T to{};

    virtual T Value() const = 0;
    virtual void SetValue(T value) = 0;

    void SetStartToCurrentValue() override { from = Value(); }
    void SetEndToCurrentValue() override { to = Value(); }
    void SetCurrentValueFrom() override { SetValue(from); }
    void SetCurrentValueTo() override { SetValue(to); }

protected:
    void OnUpdate(float factor, bool) override { SetValue(At(factor)); }
    T At(float factor) const;
    /// Plays the tween of that kind on an object from the present value.
    template <class Tween>
    static Ref<Tween> Begin(Node& node, float duration, T to) {
        const Ref<Tween> tween = node.GetOrAdd<Tween>();
        tween->SetEnabled(false);
        tween->style = Style::Once;
        tween->duration = duration;
        tween->from = tween->Value();
        tween->to = to;
        tween->ResetForPlay();
        tween->PlayForward();
        return tween;
    }

private:
    BOOST_DESCRIBE_CLASS(WidgetValueTween, (WidgetTweener), (from, to), (), ())
};

/// The opacity of a widget or a panel.
class WidgetTweenAlpha : public WidgetValueTween<float> {
public:
    WidgetTweenAlpha() { from = to = 1; }
    static Ref<WidgetTweenAlpha> Begin(Node& node, float duration, float alpha) {
        return WidgetValueTween::Begin<WidgetTweenAlpha>(node, duration, alpha);
    }
    float Value() const override;
    void SetValue(float value) override;

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenAlpha, (WidgetValueTween<float>), (), (), ())
};

class WidgetTweenColor : public WidgetValueTween<Color> {
public:
    Color Value() const override;
    void SetValue(Color value) override;

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenColor, (WidgetValueTween<Color>), (), (), ())
};

/// The field of view of a camera.
class WidgetTweenFOV : public WidgetValueTween<float> {
public:
    WidgetTweenFOV() { from = to = 45; }
    float Value() const override;
    void SetValue(float value) override;

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenFOV, (WidgetValueTween<float>), (), (), ())
};

class WidgetTweenFill : public WidgetValueTween<float> {
public:
    WidgetTweenFill() { from = to = 1; }
    float Value() const override;
    void SetValue(float value) override;

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenFill, (WidgetValueTween<float>), (), (), ())
};

class WidgetTweenVolume : public WidgetValueTween<float> {
public:
    WidgetTweenVolume() { from = to = 1; }
    float Value() const override;
    void SetValue(float value) override;

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenVolume, (WidgetValueTween<float>), (), (), ())
};

class WidgetTweenWidth : public WidgetValueTween<int> {
public:
    WidgetTweenWidth() { from = to = 100; }
    int Value() const override;
    void SetValue(int value) override;

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenWidth, (WidgetValueTween<int>), (), (), ())
};

class WidgetTweenHeight : public WidgetValueTween<int> {
public:
    WidgetTweenHeight() { from = to = 100; }
    int Value() const override;
    void SetValue(int value) override;

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenHeight, (WidgetValueTween<int>), (), (), ())
};

/// The local position, or that in the world.
class WidgetTweenPosition : public WidgetValueTween<glm::vec3> {
public:
    bool worldSpace = false;

    glm::vec3 Value() const override { return worldSpace ? GetNode().Position() : GetNode().LocalPosition(); }
    void SetValue(glm::vec3 value) override;
    /// Colliders that it has moved are switched off and on: only then do those that stand on them learn of it.
    void CallOnFiish() override;

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenPosition, (WidgetValueTween<glm::vec3>), (worldSpace), (), ())
};

class WidgetTweenScale : public WidgetValueTween<glm::vec3> {
public:
    WidgetTweenScale() { from = to = glm::vec3(1); }
    glm::vec3 Value() const override { return GetNode().LocalScale(); }
    void SetValue(glm::vec3 value) override { GetNode().SetLocalScale(value); }

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenScale, (WidgetValueTween<glm::vec3>), (), (), ())
};

/// The local rotation, in Euler angles.
class WidgetTweenRotation : public WidgetValueTween<glm::vec3> {
public:
    glm::vec3 Value() const override { return GetNode().LocalEuler(); }
    void SetValue(glm::vec3 value) override { GetNode().SetLocalEuler(value); }

private:
    BOOST_DESCRIBE_CLASS(WidgetTweenRotation, (WidgetValueTween<glm::vec3>), (), (), ())
};

/// Moves, turns and scales an object from the pose of one node to that of another.
class WidgetTweenTransform : public WidgetTweener {
public:
    /// Null: the place at its start.
    Ref<Node> from;
    Ref<Node> to;

    void SetCurrentValueFrom() override { Take(from); }
    void SetCurrentValueTo() override { Take(to); }

protected:
    void OnUpdate(float factor, bool isFinished) override;

private:
    struct Pose {
        glm::vec3 position{0};
        glm::quat rotation{1, 0, 0, 0};
        glm::vec3 scale{1};
    };
    static Pose PoseOf(const Node& node) { return {node.Position(), node.Rotation(), node.LocalScale()}; }
    void Take(Ref<Node> pose);

    Pose mStart;
    bool mHasStart = false;

    BOOST_DESCRIBE_CLASS(WidgetTweenTransform, (WidgetTweener), (from, to), (), ())
};

}  // namespace engine
