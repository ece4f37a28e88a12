#pragma once

#include "engine/base/Signal.h"
#include "engine/object/Component.h"

namespace client {

class BlobShadow;

/// The root of a game scene: gives the characters their usual shadow again when the scene stands, or when the player
/// wants other shadows.
class TarvoScene : public engine::Component {
public:
    /// Its own node, while there is a root object.
    engine::Ref<engine::Node> SceneRoot;

    /// Asks everybody with a simple shadow to make it anew, or to drop it.
    static inline engine::Signal<> onShadowReset;

    void ResetShadow();
    void OnInitShadow();
    /// Turns the shadow light of the root object's volume to where it always stands.
    static void ResetDynamicShadow();
    /// Puts a dark spot below a node, `size` to each side. Null, after a warning, when it has one.
    static engine::Ref<BlobShadow> CreateBlobShadow(engine::Ref<engine::Node> shadowRoot, float size);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    BOOST_DESCRIBE_CLASS(TarvoScene, (Component), (SceneRoot), (), ())
};

}  // namespace client
