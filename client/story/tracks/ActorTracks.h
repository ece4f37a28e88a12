#pragma once

#include <string>

#include "client/story/tracks/Clips.h"

// Clips that act on actors and other objects at the moment when they begin.
namespace client {

/// The animator of the bound node moves the actor, and not the one of the model below it. Only while the clip runs.
class TL_AnimatorControllorBehaviour : public OnceBehaviour {
public:
    void OnStop(const engine::ClipFrame&) override;

protected:
    void Act(const engine::ClipFrame& frame) override;

private:
    void Switch(bool ownAnimator) const;

    engine::Ref<engine::Node> animatorTrans;

    BOOST_DESCRIBE_CLASS(TL_AnimatorControllorBehaviour, (), (), (), ())
};
using TL_AnimatorControllorClip = ClipOf<TL_AnimatorControllorBehaviour>;

/// The bound actor looks at something while the clip runs.
class TL_AnimatorIKBehaviour : public OnceBehaviour {
public:
    engine::Ref<engine::Node> targetTransform;

    void OnStop(const engine::ClipFrame&) override;

protected:
    void Act(const engine::ClipFrame& frame) override;

private:
    engine::Ref<engine::Node> curTrans;

    BOOST_DESCRIBE_CLASS(TL_AnimatorIKBehaviour, (), (targetTransform), (), ())
};
using TL_AnimatorIKClip = ClipOf<TL_AnimatorIKBehaviour>;

/// Sets one number of an animator, and how much of one layer is seen.
class TL_AnyLayerControllorBehaviour : public OnceBehaviour {
public:
    engine::Ref<engine::Node> obj;
    int Condition = -1;
    std::string conditionName = "actiontype";
    float layerWeight = 0;
    /// The first layer is always seen wholly.
    std::string layerName = "Base Layer";

protected:
    void Act(const engine::ClipFrame& frame) override;

private:
    BOOST_DESCRIBE_CLASS(TL_AnyLayerControllorBehaviour, (), (obj, Condition, conditionName, layerWeight, layerName),
                         (), ())
};
using TL_AnyLayerControllorClip = ClipOf<TL_AnyLayerControllorBehaviour>;

/// Gives an actor another face until the cut-scene closes.
class TL_FaceControllorBehaviour : public OnceBehaviour {
public:
    engine::Ref<engine::Node> obj;
    /// -1 for the face that the rest of the animation makes.
    int FaceCondition = -1;

protected:
    void Act(const engine::ClipFrame& frame) override;

private:
    BOOST_DESCRIBE_CLASS(TL_FaceControllorBehaviour, (), (obj, FaceCondition), (), ())
};
using TL_FaceControllorClip = ClipOf<TL_FaceControllorBehaviour>;

/// Moves a node with all below it to another layer, such as one that no camera sees.
class TL_HideObjBehaviour : public OnceBehaviour {
public:
    engine::Ref<engine::Node> obj;
    std::string layerName = "Default";

    std::string Mistake() const;

protected:
    void Act(const engine::ClipFrame& frame) override;

private:
    BOOST_DESCRIBE_CLASS(TL_HideObjBehaviour, (), (obj, layerName), (), ())
};
using TL_HideObjClip = ClipOf<TL_HideObjBehaviour>;

/// Switches other directors of the cut-scene on or off.
class ControllorOtherPlayable : public OnceBehaviour {
public:
    std::string mPlayableName;
    bool mState = false;

protected:
    void Act(const engine::ClipFrame& frame) override;

private:
    BOOST_DESCRIBE_CLASS(ControllorOtherPlayable, (), (mPlayableName, mState), (), ())
};
using ControllorOtherPlayableClip = ClipOf<ControllorOtherPlayable>;

class TL_AnimatorControllorTrack : public engine::Track {
public:
    bool Fits(engine::Ref<engine::Node> node) const override { return bool(node); }

private:
    BOOST_DESCRIBE_CLASS(TL_AnimatorControllorTrack, (Track), (), (), ())
};
class TL_AnimatorIKTrack : public engine::Track {
public:
    bool Fits(engine::Ref<engine::Node> node) const override { return bool(node); }

private:
    BOOST_DESCRIBE_CLASS(TL_AnimatorIKTrack, (Track), (), (), ())
};
class TL_AnyLayerControllorTrack : public engine::Track {
    BOOST_DESCRIBE_CLASS(TL_AnyLayerControllorTrack, (Track), (), (), ())
};
class TL_FaceControllorTrack : public engine::Track {
    BOOST_DESCRIBE_CLASS(TL_FaceControllorTrack, (Track), (), (), ())
};
class TL_HideObjTrack : public engine::Track {
    BOOST_DESCRIBE_CLASS(TL_HideObjTrack, (Track), (), (), ())
};
class ControllorOtherPlayableTrack : public engine::Track {
    BOOST_DESCRIBE_CLASS(ControllorOtherPlayableTrack, (Track), (), (), ())
};

}  // namespace client
