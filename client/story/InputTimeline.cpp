/*
 * Moves the director to the shared jump time on a key; without a director nothing happens.
 */
#include "client/story/InputTimeline.h"

#include "engine/cinema/Director.h"
#include "engine/input/Input.h"

namespace client {

void InputTimeline::OnFrame() {
    if (jumpTime != -1 && curDir && engine::Input::Current().IsPressed(engine::Key('a'))) curDir->SetPlayTime(jumpTime);
}

}  // namespace client
