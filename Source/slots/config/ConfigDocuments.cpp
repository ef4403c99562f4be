#include "slots/config/ConfigDocuments.h"

#include "core/config/Json.h"
#include "runtime/text/Strings.h"

namespace ZodaDerira2 {

static constexpr const char *cCommonBundle = "_common/zodaderira2", *cScriptBundles = "ExternalLuaScriptsAndBundle";

namespace {

void CopyIfMissing(JsonObject& to, const JsonObject& from, std::string_view key) {
    if (to[key].IsNull() && !from[key].IsNull()) to.Set(key, from[key]);
}

// Copies members that are missing in `to`, except for two that aren't inherited. Members that exist in both aren't
// merged.
void CompleteRecord(JsonValue& to, const JsonValue& from) {
    const auto* members = from.TryAs<JsonObject>();
    if (!members) return;
    if (to.IsNull()) to = JsonObject();
    for (const auto& [key, value] : *members)
        if (key != "EntryState" && key != "ForceOverride") CopyIfMissing(to.Edit<JsonObject>(), *members, key);
}

// Copies entries of `from[key]` that are missing in `to[key]`, and calls `complete` for entries that exist in both.
void MergeEntries(JsonObject& to, const JsonObject& from, std::string_view key, const auto& complete) {
    const auto* entries = from[key].TryAs<JsonObject>();
    if (!entries) return;
    if (to[key].IsNull()) to.Set(key, JsonObject());
    JsonObject& own = to.Edit(key).Edit<JsonObject>();
    for (const auto& [name, entry] : *entries)
        if (own[name].IsNull())
            own.Set(name, entry);
        else
            complete(own.Edit(name), entry);
}

void CompleteStage(JsonValue& stage, const JsonValue& other) {
    auto& to = stage.Edit<JsonObject>();
    const auto& from = other.As<JsonObject>();
    CopyIfMissing(to, from, "InheritStages");
    CopyIfMissing(to, from, "ExternalSequences");
    for (const char* record : {"LuaConfig", "MetaData"})
        if (to[record].IsNull())
            CopyIfMissing(to, from, record);
        else
            CompleteRecord(to.Edit(record), from[record]);
    MergeEntries(to, from, "Strategies", CompleteRecord);
    MergeEntries(to, from, "States", CompleteRecord);
}

// Adds lines of `from[key]` that are missing in `to[key]`, and returns the added lines.
std::vector<JsonValue> AddLines(JsonObject& to, const JsonObject& from, std::string_view key) {
    std::vector<JsonValue> added;
    const auto* lines = from[key].TryAs<JsonArray>();
    if (!lines) return added;
    if (to[key].IsNull()) to.Set(key, JsonArray());
    auto& own = to.Edit(key).Edit<JsonArray>();
    for (const JsonValue& line : *lines)
        if (std::ranges::find(own, line) == own.end()) {
            own.Add(line);
            added.push_back(line);
        }
    return added;
}

void MergeScripts(JsonObject& to, const JsonObject& from, const std::optional<std::string>& bundle) {
    const bool hadModels = !to["Models"].IsNull(); // if not, the models of `from` are loaded from the game's bundle
    std::vector<JsonValue> added = AddLines(to, from, "Models");
    if (!hadModels) added.clear();
    std::ranges::copy(AddLines(to, from, "Scripts"), std::back_inserter(added));
    if (added.empty()) return;
    // The bundles of scripts that were merged into `from` from other documents.
    const auto* known = from[cScriptBundles].TryAs<JsonObject>();
    if (to[cScriptBundles].IsNull()) to.Set(cScriptBundles, JsonObject());
    auto& bundles = to.Edit(cScriptBundles).Edit<JsonObject>();
    for (const JsonValue& script : added) {
        const std::string& name = script.As<std::string>();
        if (const JsonValue* own = known ? known->Find(name) : nullptr)
            bundles.Set(name, *own);
        else if (bundle)
            bundles.Set(name, *bundle);
    }
}

} // namespace

void MergeDocument(JsonObject& into, const JsonObject& from, const std::optional<std::string>& bundle) {
    MergeEntries(into, from, "Transitions", [](JsonValue& own, const JsonValue& other) { own = other; });
    const auto section = [&](const char* name) -> JsonObject& {
        if (into[name].IsNull()) into.Set(name, JsonObject());
        return into.Edit(name).Edit<JsonObject>();
    };
    if (const auto* models = from["Models"].TryAs<JsonObject>())
        for (const char* list : {"ModelStrategies", "Triggers", "Overrides", "Translations"})
            AddLines(section("Models"), *models, list);
    if (const auto* scripts = from["LuaShared"].TryAs<JsonObject>())
        MergeScripts(section("LuaShared"), *scripts, bundle);
    MergeEntries(into, from, "Stages", CompleteStage);
}

static void LogFailed(std::string_view bundle, std::string_view path, std::string_view why) {
    QzLogger::LogError("Slots", "Failed to Load Config {0} at {1}.json{2}{3}", bundle, path, why.empty() ? "" : ": ",
                       why);
}

namespace {

// The counter only makes the log easier to read.
void LogExternal(const std::string& name) {
    static int32_t iterations = 0;
    QzLogger::LogNormal("Slots", "NumberOfIterations: [{0}] currentConfig = [{1}]", iterations++, name);
}

// `includedBy` lists the documents that include this one, directly or indirectly.
Routine LoadDocument(SlotGame& game, std::string bundle, std::string path, std::vector<std::string> includedBy,
                     std::optional<JsonObject>& document) {
    const std::string name = bundle + "/" + path;
    if (std::ranges::find(includedBy, name) != includedBy.end()) {
        QzLogger::LogError("Slots", "The configuration {0} includes itself, through {1}.", name,
                           Join(includedBy, ", "));
        co_return;
    }
    includedBy.push_back(name);
    QzLogger::LogDebug("Slots", "Loading the configuration {0}", name);

    std::optional<std::string> text;
    co_await game.GetText(bundle, path + ".json", text);
    try {
        if (text) document = JsonValue::Parse(*text).As<JsonObject>();
        if (!text) LogFailed(bundle, path, "");
    } catch (const Exception& e) {
        LogFailed(bundle, path, e.Message());
    }
    if (!document) co_return;

    const JsonValue own = *document;
    const auto names = [&](const KeyPath& key) { return Json::GetValueAsList<std::string>(own, key); };
    const bool isOld = own["ExternalConfigurations"].IsNull();
    const auto common = isOld ? names("ExternalConfiguration") : names({"ExternalConfigurations", "CommonConfigs"});
    const auto games = isOld ? std::nullopt : names({"ExternalConfigurations", "GameConfigs"});
    struct Other {
        std::string bundle, name;
        bool isExternal; // the document is in "Config", and its scripts are loaded from its own bundle
    };
    std::vector<Other> others;
    for (const std::string& other : common.value_or(Words())) others.push_back({cCommonBundle, other, true});
    for (const std::string& other : games.value_or(Words())) others.push_back({bundle, other, true});
    for (const std::string& other : names("InheritedJson").value_or(Words())) others.push_back({bundle, other, false});
    for (const Other& other : others) {
        const std::string at = other.isExternal ? "Config/" + other.name : other.name, file = ToLower(at);
        if (other.isExternal) LogExternal(other.name);
        std::optional<JsonObject> loaded;
        co_await LoadDocument(game, other.bundle, file, includedBy, loaded);
        GameConfiguration alone; // only for validation: an invalid document would prevent the machine from starting
        if (loaded && ReadRecord(Place::Of(alone), *loaded, other.bundle, file))
            MergeDocument(*document, *loaded, other.isExternal ? std::optional(other.bundle) : std::nullopt);
        else if (other.isExternal)
            QzLogger::LogError("Slots", "Failed to load config {0} in bundle {1}", at, other.bundle);
    }
}

} // namespace

Routine LoadDocument(SlotGame& game, std::string bundle, std::string path, std::optional<JsonObject>& document) {
    return LoadDocument(game, std::move(bundle), std::move(path), {}, document);
}

bool ReadRecord(const Place& record, const JsonObject& document, std::string_view bundle, std::string_view path) {
    try {
        JsonReader().Read(record, document);
        return true;
    } catch (const Exception& e) {
        LogFailed(bundle, path, MessageWithPlace(e));
        return false;
    }
}

Routine LoadConfiguration(SlotGame& game) {
    std::optional<JsonObject> document;
    const std::string path = ToLower("Config/" + game.Name);
    co_await LoadDocument(game, game.Name, path, {}, document);
    if (!document) co_return;
    GameConfiguration configuration;
    if (ReadRecord(Place::Of(configuration), *document, game.Name, path)) game.Configuration = std::move(configuration);
}

} // namespace ZodaDerira2
