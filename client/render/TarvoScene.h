#pragma once

#include "engine/base/Signal.h"
#include "engine/object/Component.h"

namespace client {

/// The root of a game scene: gives the characters their usual shadow again when the scene stands, or when the player
/// wants other shadows.
class TarvoScene : public engine::Component {
public:
    /// Who has a simple shadow makes it anew, or lets it go.
    static inline engine::Signal<> onShadowReset;

    void ResetShadow();
    void OnInitShadow() { ResetDynamicShadow(); }
    /// Turns the shadow light of the root object's volume to where it always stands.
    static void ResetDynamicShadow();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    BOOST_DESCRIBE_CLASS(TarvoScene, (Component), (), (), ())
};

}  // namespace client
