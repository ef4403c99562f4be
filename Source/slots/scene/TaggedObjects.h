#pragma once
// Functions for scripts that refer to a machine's objects by tag. Functions that look up an object return it, or null
// if no object has the tag.
//
//     SceneObject* coin = CloneWithTag(game, "Coin", "Coin2");         // added below the game's view
//     SetActiveByTag(game, "Coin2", true);
//     co_await DestroyAfter(coin, 0.5f);
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

SceneObject* SetActiveByTag(SlotGame& game, std::string_view tag, bool isActive);
SceneObject* SetParentByTag(SlotGame& game, std::string_view tag, std::string_view parentTag); // keeps world position
SceneObject* SetLayerByTag(SlotGame& game, std::string_view tag, int32_t layer, bool recursive = true);
SceneObject* CloneWithTag(SlotGame& game, std::string_view tag, const std::string& newTag);

bool AddTag(SceneObject& object, const std::string& tag); // returns false if the object already has a tag

// Destroys the object after `seconds`, and then calls `callback`, even if the object no longer exists. Ends one frame
// later.
Routine DestroyAfter(Handle<SceneObject> object, float seconds, std::function<void()> callback = {});

} // namespace ZodaDerira2
