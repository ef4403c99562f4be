#pragma once
// Loads the configuration of a slot machine with all the documents that it names, as one.
//
//     co_await LoadConfiguration(game);                      // "config/fruit.json" in the game's bundle
//     { "ExternalConfigurations": {"CommonConfigs": ["Controls"], "GameConfigs": ["Bonus"]},     // merged into this one
//       "InheritedJson": ["config/oldfruit"],                                                    // after those
//       "Stages": {"Entry": {"Strategies": {…}, "States": {…}}}, "GameData": {…} }
//
// What a document says itself goes before what it takes from others; only a transition is replaced. A document that is
// missing or doesn't fit costs a line in the log, and the others still count. A game without its own stays without
// stages.
#include "slots/config/JsonReader.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

Routine LoadConfiguration(SlotGame& game);

// Any other document, into a record. What is missing or doesn't fit leaves it empty, and a line in the log.
//     std::optional<ProgressivesDisplay> display;
//     co_await LoadRecord(game, "fruit", "Config/fruitProgressivesDisplay", display);
Routine LoadDocument(SlotGame& game, std::string bundle, std::string path, std::optional<JsonObject>& document);
bool ReadRecord(const Place& record, const JsonObject& document, std::string_view path);
template<class T> Routine LoadRecord(SlotGame& game, std::string bundle, std::string path, std::optional<T>& record) {
    record.reset();
    std::optional<JsonObject> document;
    co_await LoadDocument(game, bundle, path, document);
    if (document && !ReadRecord(Place::Of(record.emplace()), *document, path)) record.reset();
}

// Takes into a document what another one has. Its scripts come from that bundle, if one is given.
void MergeDocument(JsonObject& into, const JsonObject& from, const std::optional<std::string>& bundle);

} // namespace ZodaDerira2
