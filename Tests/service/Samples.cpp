#include "service/Samples.h"

#include "core/config/Json.h"
#include "runtime/text/Strings.h"

#include <algorithm>

namespace Brackwen::Client::Testing {

static std::string DocumentOf(const std::string& type) { return "samples_" + type; }
static std::string KeyOf(const JsonValue& id) { return id.Is<std::string>() ? id.As<std::string>() : id.ToJson(); }

void PublishSample(Records& records, const JsonValue& sample, DateTime now) {
    auto published = sample.As<JsonObject>();
    if (const int64_t* life = sample["ttl"].TryAs<int64_t>()) published.Set("end", now.ToUnixMilliseconds() + *life);
    published.Edit("doc").Edit<JsonObject>().Set("id", sample["id"]);
    records.Edit(DocumentOf(sample["type"].As<std::string>())).Set(KeyOf(sample["id"]), published);
}

void RemoveSample(Records& records, const JsonValue& sample) {
    records.Edit(DocumentOf(sample["type"].As<std::string>())).Remove(KeyOf(sample["id"]));
}

JsonObject FindSamples(Records& records, const std::string& type, const Form& form, DateTime now) {
    const JsonValue ids = JsonValue::Parse(form.Contains("ids") ? form.At("ids") : "null");
    const JsonValue criteria = JsonValue::Parse(form.Contains("criteria") ? form.At("criteria") : "{}");
    const auto part = Json::GetValue<std::string>(criteria, "value");
    const auto isWanted = [&](const std::string& key, const JsonValue& sample) {
        if (Json::GetValue(sample, "end", INT64_MAX) < now.ToUnixMilliseconds()) return false;
        if (const JsonArray* all = ids.TryAs<JsonArray>())
            return std::ranges::any_of(*all, [&](const JsonValue& id) { return KeyOf(id) == key; });
        return ContainsIgnoringCase(Json::GetValue<std::string>(sample, {"search_fields", "group_name"}), part);
    };
    JsonArray documents;
    for (const auto& [key, sample] : records[DocumentOf(type)])
        if (isWanted(key, sample)) documents.Add(sample["doc"]);
    return {{"docs", documents}};
}

} // namespace Brackwen::Client::Testing
