#pragma once

#include <memory>
#include <vector>

#include "engine/object/Component.h"

namespace engine {
class Template;
class TextAsset;
}  // namespace engine

namespace client {

/// Has the ParticleCheckReport beside it measure some effects, and shows each of them meanwhile.
class EffectQueue : public engine::Component {
public:
    std::vector<std::shared_ptr<engine::Template>> effects;
    /// The table "Dictionary", for scenes that run without the game, which would have read it.
    std::shared_ptr<engine::TextAsset> dictionary;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowNext();

    BOOST_DESCRIBE_CLASS(EffectQueue, (Component), (effects, dictionary), (), ())
};

}  // namespace client
