#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "engine/object/Component.h"

namespace engine {
class Animator;
}

namespace client {

/// A track that acts on a part of an actor's model.
struct TimelinePlayerBind {
    /// The part.
    std::string bindName;
    /// The track.
    std::string bindRootName;

    BOOST_DESCRIBE_CLASS(TimelinePlayerBind, (), (bindName, bindRootName), (), ())
};

/// The place of an actor in a cut-scene. Scripts say which model comes there; the animator of the place moves it.
class TimelinePlayer : public engine::Component {
public:
    /// The number by which spoken lines name the actor.
    int ObjID = 0;
    /// The id that GetModelInfo asks the scripts for. Unless it is a number, there is no model.
    std::string charModelID;
    std::vector<TimelinePlayerBind> BindInfo;
    /// While the cut-scene plays, the place stands below a node of that name there.
    engine::Ref<engine::Node> bindGameObject;
    std::string bindRootName;
    /// Whether ribbons and hair of the model swing.
    bool isSpringManagerExtend = false;

    /// Loads a model by its name, those of five parts, and its controller: "Anna,,,,,,Model/Anna". Without a text there
    /// is none. Only in the story (`isStory`) the controller counts. Throws for a text that lacks a field.
    void LoadModel(const std::string& modelInfo, bool isStory, std::function<void()> loaded);
    bool IsLoaded() const { return isLoaded; }
    /// The id as a number, or 0.
    int ModelId() const;

    engine::Ref<engine::Node> Model() const { return obj; }
    /// The animator of the actor, once it has a controller.
    engine::Ref<engine::Animator> ParentAnim() const { return mParentAnim; }

    /// Puts the actor below the node `bindRootName` of `bindGameObject`, if both are set.
    void Bind();
    /// Puts the actor back below the node where it stood before Bind.
    void UnBind();
    void OnInitLayerWeight();
    /// How much the movements that belong to the cut-scene count.
    void OnSetCgLayerWeight(float value);
    /// Hands the model over to its own animator, which goes on where this one is, or takes it back.
    void OnSetObjAnimatorState(bool state);

protected:
    void OnEnable() override;

private:
    /// The model has come, or is null.
    void OnModel(engine::Ref<engine::Node> model, const std::string& controller, bool isStory);
    void Take(engine::Ref<engine::Node> model);
    void LoadController(const std::string& path);
    /// The model moves as the animator of the place says.
    void TakeOver(engine::Animator& model);
    void Finish();
    void Attach(engine::Ref<engine::Node> place);

    bool isLoaded = false;
    engine::Ref<engine::Node> obj;
    /// Null before the first Bind.
    engine::Ref<engine::Node> parent;
    engine::Ref<engine::Animator> mParentAnim;
    /// The callback that waits for the model on its way. Another request takes its place.
    std::shared_ptr<std::function<void()>> mWaiting;
    LoadTicket mController;

    BOOST_DESCRIBE_CLASS(TimelinePlayer, (Component),
                         (ObjID, charModelID, BindInfo, bindGameObject, bindRootName, isSpringManagerExtend,
                          OnInitLayerWeight, OnSetCgLayerWeight, OnSetObjAnimatorState),
                         (), ())
};

}  // namespace client
