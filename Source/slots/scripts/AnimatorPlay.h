#pragma once
// Lets scripts play a state of an animator, and wait until its clip sends an event.
//
//     door:AnimationPlayAndWaitForEvent("Open", "OpenDone", function(text) … end)       -- called for all other events
//     AnimatorActions.PlayAndWaitForEvent("Door", "Open", "OpenDone")                   -- by its tag
//
// The wait also ends when the clip ends without that event.
#include "slots/scripts/LuaScript.h"

namespace ZodaDerira2 {

Ref<LuaWait> PlayUntilSaid(const Ref<SceneObject>& object, const std::string& state, const std::string& event,
                           const Ref<LuaValue>& callback);

} // namespace ZodaDerira2
