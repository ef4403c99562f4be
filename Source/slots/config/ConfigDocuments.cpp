#include "slots/config/ConfigDocuments.h"

#include "core/config/Json.h"
#include "runtime/text/Strings.h"

namespace ZodaDerira2 {

static constexpr const char *cCommonBundle = "_common/zodaderira2", *cBundles = "ExternalLuaScriptsAndBundle";

namespace {

void TakeMissing(JsonObject& to, const JsonObject& from, std::string_view key) {
    if (to[key].IsNull() && !from[key].IsNull()) to.Set(key, from[key]);
}

// Copies the members that `to` lacks, except for two that aren't inherited. Doesn't merge members that both have.
void CompleteRecord(JsonValue& to, const JsonValue& from) {
    const auto* members = from.TryAs<JsonObject>();
    if (!members) return;
    if (to.IsNull()) to = JsonObject();
    for (const auto& [key, value] : *members)
        if (key != "EntryState" && key != "ForceOverride") TakeMissing(to.Edit<JsonObject>(), *members, key);
}

// Copies the entries of `from[key]` that `to[key]` lacks, and calls `complete` for the entries that both have.
void TakeEntries(JsonObject& to, const JsonObject& from, std::string_view key, const auto& complete) {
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
    TakeMissing(to, from, "InheritStages");
    TakeMissing(to, from, "ExternalSequences");
    for (const char* record : {"LuaConfig", "MetaData"})
        if (to[record].IsNull())
            TakeMissing(to, from, record);
        else
            CompleteRecord(to.Edit(record), from[record]);
    TakeEntries(to, from, "Strategies", CompleteRecord);
    TakeEntries(to, from, "States", CompleteRecord);
}

// Adds the lines of `from[key]` that `to[key]` lacks, and returns them.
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
    const auto* known = from[cBundles].TryAs<JsonObject>(); // bundles of scripts that `from` has from other documents
    if (to[cBundles].IsNull()) to.Set(cBundles, JsonObject());
    auto& bundles = to.Edit(cBundles).Edit<JsonObject>();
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
    TakeEntries(into, from, "Transitions", [](JsonValue& own, const JsonValue& other) { own = other; });
    const auto section = [&](const char* name) -> JsonObject& {
        if (into[name].IsNull()) into.Set(name, JsonObject());
        return into.Edit(name).Edit<JsonObject>();
    };
    if (const auto* models = from["Models"].TryAs<JsonObject>())
        for (const char* list : {"ModelStrategies", "Triggers", "Overrides", "Translations"})
            AddLines(section("Models"), *models, list);
    if (const auto* scripts = from["LuaShared"].TryAs<JsonObject>())
        MergeScripts(section("LuaShared"), *scripts, bundle);
    TakeEntries(into, from, "Stages", CompleteStage);
}

static void LogFailed(std::string_view bundle, std::string_view path, std::string_view why) {
    QzLogger::LogError("Slots", "Failed to Load Config {0} at {1}.json{2}{3}", bundle, path, why.empty() ? "" : ": ",
                       why);
}

namespace {

// The number is only there for people who read the log; nothing else depends on it.
void LogExternal(const std::string& name) {
    static int32_t iterations = 0;
    QzLogger::LogNormal("Slots", "NumberOfIterations: [{0}] currentConfig = [{1}]", iterations++, name);
}

// `within` lists the documents that are waiting for this one.
Routine LoadDocument(SlotGame& game, std::string bundle, std::string path, std::vector<std::string> within,
                     std::optional<JsonObject>& document) {
    const std::string name = bundle + "/" + path;
    if (std::ranges::find(within, name) != within.end()) {
        QzLogger::LogError("Slots", "The configuration {0} includes itself, through {1}.", name, Join(within, ", "));
        co_return;
    }
    within.push_back(name);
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
        bool isExternal; // it is in "Config", and its scripts stay in its bundle
    };
    std::vector<Other> others;
    for (const std::string& other : common.value_or(Words())) others.push_back({cCommonBundle, other, true});
    for (const std::string& other : games.value_or(Words())) others.push_back({bundle, other, true});
    for (const std::string& other : names("InheritedJson").value_or(Words())) others.push_back({bundle, other, false});
    for (const Other& other : others) {
        const std::string at = other.isExternal ? "Config/" + other.name : other.name, file = ToLower(at);
        if (other.isExternal) LogExternal(other.name);
        std::optional<JsonObject> loaded;
        co_await LoadDocument(game, other.bundle, file, within, loaded);
        GameConfiguration alone; // only to check the document: an invalid one would keep the machine from starting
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
        LogFailed(bundle, path, PlacedMessage(e));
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
