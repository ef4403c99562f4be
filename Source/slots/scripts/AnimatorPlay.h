#pragma once
// Lets scripts play an animator state and wait until its clip sends a given event.
//
//     door:AnimationPlayAndWaitForEvent("Open", "OpenDone", function(other) … end)      -- called for all other events
//     AnimatorActions.PlayAndWaitForEvent("Door", "Open", "OpenDone")                   -- finds the object by its tag
//
// The wait also ends if the clip finishes without sending the event.
#include "slots/scripts/LuaScript.h"

namespace ZodaDerira2 {

Ref<LuaWait> PlayUntilEvent(const Ref<SceneObject>& object, const std::string& state, const std::string& event,
                            const Ref<LuaValue>& callback);

} // namespace ZodaDerira2
