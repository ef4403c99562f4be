#pragma once
// Functions for scripts, which refer to the objects of a machine by tag. Functions that find an object by tag return
// it, or null if there is none.
//
//     SceneObject* coin = CloneWithTag(game, "Coin", "Coin2");         // below the game's view
//     SetActiveByTag(game, "Coin2", true);
//     co_await DestroyAfter(coin, 0.5f);
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

SceneObject* SetActiveByTag(SlotGame& game, std::string_view tag, bool isActive);
SceneObject* SetParentByTag(SlotGame& game, std::string_view tag, std::string_view parentTag); // keeps its world place
SceneObject* SetLayerByTag(SlotGame& game, std::string_view tag, int32_t layer, bool recursive = true);
SceneObject* CloneWithTag(SlotGame& game, std::string_view tag, const std::string& newTag);

bool AddTag(SceneObject& object, const std::string& tag); // false if it has one

// Ends one frame after `seconds` have passed, even if the object no longer exists.
Routine DestroyAfter(Handle<SceneObject> object, float seconds, std::function<void()> callback = {});

} // namespace ZodaDerira2
