#pragma once
// Loads the configuration of a slot machine with all the documents that it names, as one.
//
//     co_await LoadConfiguration(game);                      // "config/fruit.json" in the game's bundle
//     { "ExternalConfigurations": {"CommonConfigs": ["Controls"], "GameConfigs": ["Bonus"]},     // merged into this one
//       "InheritedJson": ["config/oldfruit"],                                                    // after those
//       "Stages": {"Entry": {"Strategies": {…}, "States": {…}}}, "GameData": {…} }
//
// What a document says itself goes before what it takes from others; only a transition is replaced. A missing document
// costs a line in the log, and the others still count. A game without its own stays without stages.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

Routine LoadConfiguration(SlotGame& game);

// Takes into a document what another one has. Its scripts come from that bundle, if one is given.
void MergeDocument(JsonObject& into, const JsonObject& from, const std::optional<std::string>& bundle);

} // namespace ZodaDerira2
