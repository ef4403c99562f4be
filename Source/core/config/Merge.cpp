#include "core/config/Merge.h"

#include "core/config/Switches.h"
#include "runtime/text/Strings.h"

#include <algorithm>

namespace Qz::Core::Config {

void Merge(JsonObject& document, JsonObject overrides) {
    for (const auto& [key, override] : overrides) {
        JsonValue* value = &document.Edit(key);
        // If the value is a switch, its branch is chosen later. Until then, the override is stored beside the branches.
        if (const std::string* switchKey = FindSwitchKey(*value))
            value = &value->Edit<JsonObject>().Edit(*switchKey).Edit<JsonObject>().Edit(cMergeKey);
        *value = MergeValue(*value, override);
    }
}

static JsonArray MergeItems(const JsonArray& items, const JsonArray& override) {
    const JsonValue* marker = std::ranges::find(override, JsonValue(cInherited));
    if (marker == override.end()) return override;
    std::vector<JsonValue> merged(override.begin(), marker);
    merged.insert(merged.end(), items.begin(), items.end());
    merged.insert(merged.end(), marker + 1, override.end());
    return JsonArray(std::move(merged));
}

JsonValue MergeValue(const JsonValue& value, const JsonValue& override) {
    if (override.IsNull()) return value;
    if (value.Kind() != override.Kind()) return override;
    switch (value.Kind()) {
    case JsonKind::Object: {
        JsonObject merged = value.As<JsonObject>();
        Merge(merged, override.As<JsonObject>());
        return merged;
    }
    case JsonKind::Array: return MergeItems(value.As<JsonArray>(), override.As<JsonArray>());
    case JsonKind::Text: return Replace(override.As<std::string>(), cInherited, value.As<std::string>());
    default: return override;
    }
}

} // namespace Qz::Core::Config
