#pragma once

#include "engine/object/Component.h"

namespace client {

/// Plays the rows of the table "Sound", lines through the mouth of the first figure of the scene, and shows what the
/// sources do.
class SoundPanel : public engine::Component {
protected:
    void OnGui() override;

private:
    BOOST_DESCRIBE_CLASS(SoundPanel, (Component), (), (), ())
};

}  // namespace client
