/*
 * Makes the story types known to the engine's type registry, including those of the tracks, and
 * hands the table of timeline functions to the Lua binder.
 */
#include "client/story/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/story/BlackMaskShot.h"
#include "client/story/ConversationShot.h"
#include "client/story/DialogTrack.h"
#include "client/story/InputTimeline.h"
#include "client/story/ScriptFunctions.h"
#include "client/story/TimelineBinding.h"
#include "client/story/TimelineEffectDepth.h"
#include "client/story/TimelineMgr.h"
#include "client/story/TimelinePlayer.h"
#include "client/story/TimelineSound.h"
#include "client/story/tracks/Registration.h"
#include "client/widgets/TypewriterEffectEx.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void RegisterStory(engine::Types& types) {
    types.Add<TimelineMgr>();
    types.Add<TimelinePlayerBind>();
    types.Add<TimelinePlayer>();
    types.Add<TimelineSound>();
    types.Add<TimelineBinding>();
    types.Add<TimelineEffectDepth>();
    // The type of the data field in TL_DialogClip, added ahead of the clip.
    types.Add<TL_DialogData>();
    types.Add<TL_DialogTrack>();
    types.Add<TL_DialogClip>();
    types.Add<TL_CallCardTrack>();
    types.Add<TL_CallCardClip>();
    types.Add<dialogType>();
    types.Add<ConversationShot>();
    types.Add<BlackMaskShot>();
    types.Add<InputTimeline>();
    RegisterStoryTracks(types);
    // The table's entries look up the manager or the open cut-scene when they are called, so none
    // has to exist yet.
    LuaBinder::Provide(TimelineFunction);
}

}  // namespace client
