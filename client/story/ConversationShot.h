#pragma once

#include <string>

#include "client/story/CutScene.h"
#include "engine/cinema/Track.h"

namespace client {

enum class dialogType { Common, Special, Translucence };
BOOST_DESCRIBE_ENUM(dialogType, Common, Special, Translucence)

/// A subtitle, on the labels that all cut-scenes share: a plain one, or one that is typed in front of a picture or of a
/// translucent one.
class ConversationShot : public engine::TrackClip, public CoveringClip {
public:
    std::string dialogStr;
    /// A text of the dictionary instead; -1 for none.
    int dicId = -1;
    bool needBg = true;
    dialogType type = dialogType::Common;

    std::shared_ptr<engine::ClipBehaviour> MakeBehaviour() const override;
    void Cover() const override;

private:
    BOOST_DESCRIBE_CLASS(ConversationShot, (TrackClip), (dialogStr, dicId, needBg, type), (), ())
};

}  // namespace client
