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
    types.Add<TimelineMgr>("TimelineMgr");
    types.Add<TimelinePlayerBind>("TimelinePlayerBind");
    types.Add<TimelinePlayer>("TimelinePlayer");
    types.Add<TimelineSound>("TimelineSound");
    types.Add<TimelineBinding>("TimelineBinding");
    types.Add<TimelineEffectDepth>("TimelineEffectDepth");
    types.Add<TL_DialogData>("TL_DialogData");
    types.Add<TL_DialogTrack>("TL_DialogTrack");
    types.Add<TL_DialogClip>("TL_DialogClip");
    types.Add<TL_CallCardTrack>("TL_CallCardTrack");
    types.Add<TL_CallCardClip>("TL_CallCardClip");
    types.Add<dialogType>("dialogType");
    types.Add<ConversationShot>("ConversationShot");
    types.Add<BlackMaskShot>("BlackMaskShot");
    types.Add<InputTimeline>("InputTimeline");
    RegisterStoryTracks(types);
    RegisterStoryTracks(types);
    LuaBinder::Provide(TimelineFunction);
}

}  // namespace client
