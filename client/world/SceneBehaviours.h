#pragma once

#include <cstdint>
#include <functional>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

/// Small things that nodes of a scene do.
namespace client {

class FollowConstraint;

/// A windmill.
class FengcheSpin : public engine::Component {
public:
    engine::Ref<engine::Node> t;
    /// Degrees a second, about its own z axis.
    float speed = 0;

protected:
    void OnFrame() override;

private:
    BOOST_DESCRIBE_CLASS(FengcheSpin, (Component), (t, speed), (), ())
};

/// Turns a node round another one.
class RotateAroundTools : public engine::Component {
public:
    engine::Ref<engine::Node> Target, Center;
    /// Degrees a frame, however long it was.
    float Rotate = 0;

protected:
    void OnFrame() override;

private:
    BOOST_DESCRIBE_CLASS(RotateAroundTools, (Component), (Target, Center, Rotate), (), ())
};

/// Moves a node so that something below it comes to a target.
class PostionFixTargetTool : public engine::Component {
public:
    engine::Ref<engine::Node> ParentRoot, ChildNode, TargetNode;
    glm::vec3 OffsetPostion{0};

    void Fix();

private:
    BOOST_DESCRIBE_CLASS(PostionFixTargetTool, (Component), (ParentRoot, ChildNode, TargetNode, OffsetPostion, Fix), (),
                         ())
};

/// Turns to a target, but never up or down.
class MainSceneLookAt : public engine::Component {
public:
    engine::Ref<engine::Node> target;

protected:
    void OnLate() override;

private:
    BOOST_DESCRIBE_CLASS(MainSceneLookAt, (Component), (target), (), ())
};

/// Keeps a widget over the point "CP" of the first figure of the main scene.
class MainSceneModelTalk : public engine::Component {
public:
    /// Null: the constraint of the same node.
    engine::Ref<FollowConstraint> constraint;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    BOOST_DESCRIBE_CLASS(MainSceneModelTalk, (Component), (constraint), (), ())
};

/// Tells when its object comes into the picture or leaves it. At first it is taken for seen.
class CheckObjIsInCamera : public engine::Component {
public:
    std::function<void(bool)> callBack;

protected:
    void OnFrame() override;
    void OnWillRender(engine::Camera&) override;

private:
    bool isRendering = true;
    /// Frames, since the time may stand still: the last one that drew it, now and as the frame before knew it.
    std::uint64_t curTime = 0, lastTime = 0;

    BOOST_DESCRIBE_CLASS(CheckObjIsInCamera, (Component), (), (), ())
};

}  // namespace client
