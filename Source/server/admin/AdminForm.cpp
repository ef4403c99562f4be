#include "server/admin/AdminForm.h"

#include "core/config/Json.h"
#include "runtime/text/Format.h"

namespace Brackwen::Server::AdminForm {

static JsonObject WithLook(JsonObject entry, const Look& look) {
    if (look.disabled) entry.Set("disabled", true);
    if (look.name) entry.Set("name", look.name);
    if (look.description) entry.Set("description", look.description);
    return entry;
}

JsonObject Collection(JsonObject entries, Look look) {
    return WithLook({{"type", "collection"}, {"data", std::move(entries)}}, look);
}
JsonObject Action(JsonObject parameters, Look look) {
    return WithLook({{"type", "action"}, {"data", std::move(parameters)}}, look);
}

JsonObject Text(JsonValue text, Look look, bool isMultiline) {
    JsonObject entry = WithLook({{"type", "text"}, {"value", std::move(text)}}, look);
    if (isMultiline) entry.Set("multiline", true);
    return entry;
}
JsonObject Number(int32_t value, Range range, Look look) {
    return WithLook(
        {{"type", "number"}, {"value", value}, {"min", range.min}, {"max", range.max}, {"step", range.step}}, look);
}
JsonObject Boolean(bool value, Look look) { return WithLook({{"type", "boolean"}, {"value", value}}, look); }
JsonObject Duration(int64_t value, int64_t min, int64_t max, Look look) {
    return WithLook({{"type", "timespan"}, {"value", value}, {"min", min}, {"max", max}}, look);
}
JsonObject Upload(Look look) { return WithLook({{"type", "upload"}}, look); }

JsonArray OptionsOf(const std::vector<Option>& options) {
    JsonArray list;
    for (const auto& [id, name] : options) list.Add(JsonObject{{"id", id}, {"name", name}});
    return list;
}

JsonObject Select(const std::vector<Option>& options, std::optional<std::string> chosen, Look look) {
    if (!chosen && options.empty()) throw ArgumentException("There is nothing to select");
    return WithLook(
        {{"type", "select"}, {"options", OptionsOf(options)}, {"value", chosen ? *chosen : options.front().id}}, look);
}

JsonObject List(const std::vector<std::string>& texts) {
    return {{"value", JsonArray(std::vector<JsonValue>(texts.begin(), texts.end()))}};
}

int32_t RequireNumber(std::string_view id, const JsonValue& submitted) {
    int32_t number = 0;
    if (submitted.IsNull() || !Json::TryConvert(submitted, number))
        throw FormatException(Format("'{0}' needs a whole number such as 5000, not '{1}'", id, submitted));
    return number;
}
int32_t NumberOrZero(std::string_view id, const JsonValue& submitted) {
    return submitted.IsNull() || submitted == "" ? 0 : RequireNumber(id, submitted);
}

} // namespace Brackwen::Server::AdminForm
