#pragma once
// Loads the configuration of a slot machine, and merges all documents that it includes.
//
//     co_await LoadConfiguration(game);                      // "config/fruit.json" in the game's bundle
//     { "ExternalConfigurations": {"CommonConfigs": ["Controls"], "GameConfigs": ["Bonus"]},     // merged first
//       "InheritedJson": ["config/oldfruit"],                                                    // merged next
//       "Stages": {"Entry": {"Strategies": {…}, "States": {…}}}, "GameData": {…} }
//
// A document's own values take precedence over the values of included documents. For transitions, the included
// documents take precedence. If an included document is missing or invalid, an error is logged and the document is
// skipped. A game without a valid main document has no stages. The paths of all these documents are converted to lower
// case before they are passed to the host.
#include "slots/config/JsonReader.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

Routine LoadConfiguration(SlotGame& game);

// The two steps of LoadRecord(). Errors are logged.
Routine LoadDocument(SlotGame& game, std::string bundle, std::string path, std::optional<JsonObject>& document);
bool ReadRecord(const Place& record, const JsonObject& document, std::string_view bundle, std::string_view path);

// Loads any other document into a record. If the document is missing or invalid, the record stays empty.
//     std::optional<ProgressivesDisplay> display;
//     co_await LoadRecord(game, "fruit", "Config/fruitProgressivesDisplay", display);
template<class T> Routine LoadRecord(SlotGame& game, std::string bundle, std::string path, std::optional<T>& record) {
    record.reset();
    std::optional<JsonObject> document;
    co_await LoadDocument(game, bundle, path, document);
    if (document && !ReadRecord(Place::Of(record.emplace()), *document, bundle, path)) record.reset();
}

// Merges `from` into `into`. If `bundle` is given, the scripts of `from` are loaded from that bundle.
void MergeDocument(JsonObject& into, const JsonObject& from, const std::optional<std::string>& bundle);

} // namespace ZodaDerira2
