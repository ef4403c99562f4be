#pragma once
// Lets scripts play a state of an animator, and wait until its clip says that it is done.
//
//     door:AnimationPlayAndWaitForEvent("Open", "OpenDone", function(text) … end)       -- called for all other texts
//     AnimatorActions.PlayAndWaitForEvent("Door", "Open", "OpenDone")                   -- by its tag
//
// The wait also ends when the text can't come any more.
#include "slots/scripts/LuaScript.h"

namespace ZodaDerira2 {

Ref<LuaWait> PlayUntilSaid(const Ref<SceneObject>& object, const std::string& state, const std::string& event,
                           const Ref<LuaValue>& callback);

} // namespace ZodaDerira2
