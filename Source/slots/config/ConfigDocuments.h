#pragma once
// Loads the configuration of a slot machine with all the documents that it names, as one.
//
//     co_await LoadConfiguration(game);                      // "config/fruit.json" in the game's bundle
//     { "ExternalConfigurations": {"CommonConfigs": ["Controls"], "GameConfigs": ["Bonus"]},     // merged into this one
//       "InheritedJson": ["config/oldfruit"],                                                    // after those
//       "Stages": {"Entry": {"Strategies": {…}, "States": {…}}}, "GameData": {…} }
//
// A document's own values take precedence over those from other documents, except for transitions, which the others
// replace. If a document is missing or invalid, the log says so, and the others are still used. A game without a valid
// document of its own has no stages. The host is asked for all of these paths in lower case.
#include "slots/config/JsonReader.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

Routine LoadConfiguration(SlotGame& game);

// Loads any other document into a record. If it is missing or invalid, the record stays empty, and the log says so.
//     std::optional<ProgressivesDisplay> display;
//     co_await LoadRecord(game, "fruit", "Config/fruitProgressivesDisplay", display);
Routine LoadDocument(SlotGame& game, std::string bundle, std::string path, std::optional<JsonObject>& document);
bool ReadRecord(const Place& record, const JsonObject& document, std::string_view bundle, std::string_view path);
template<class T> Routine LoadRecord(SlotGame& game, std::string bundle, std::string path, std::optional<T>& record) {
    record.reset();
    std::optional<JsonObject> document;
    co_await LoadDocument(game, bundle, path, document);
    if (document && !ReadRecord(Place::Of(record.emplace()), *document, bundle, path)) record.reset();
}

// Merges `from` into `into`. If a bundle is given, the scripts of `from` are loaded from it.
void MergeDocument(JsonObject& into, const JsonObject& from, const std::optional<std::string>& bundle);

} // namespace ZodaDerira2
