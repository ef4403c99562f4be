#include "slots/model/Triggers.h"

#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"

namespace ZodaDerira2 {

static const JsonValue* FindByName(const JsonValue& in, const std::string& name) {
    if (const auto* object = in.TryAs<JsonObject>()) return object->Find(name);
    const auto* list = in.TryAs<JsonArray>();
    if (!list) return nullptr;
    if (const auto index = TryParse<int32_t>(name))
        return *index >= 0 && static_cast<size_t>(*index) < list->Count() ? &(*list)[*index] : nullptr;
    for (const JsonValue& element : *list)
        if (const JsonValue* found = FindByName(element, name)) return found;
    return nullptr;
}

static const JsonValue* FindByPath(const JsonObject& response, const std::vector<std::string>& path) {
    const JsonValue* found = response.Find(path.front());
    for (size_t i = 1; found && i < path.size(); ++i) found = FindByName(*found, path[i]);
    return found;
}

const JsonObject* FindObject(const JsonObject& response, const std::vector<std::string>& path) {
    if (path.empty()) return &response;
    const JsonValue* found = FindByPath(response, path);
    if (!found) return nullptr;
    const auto* list = found->TryAs<JsonArray>();
    return (list && !list->IsEmpty() ? (*list)[0] : *found).TryAs<JsonObject>();
}

static bool HasContent(const JsonValue& value) {
    if (const auto* list = value.TryAs<JsonArray>()) {
        const auto* first = list->IsEmpty() ? nullptr : (*list)[0].TryAs<JsonObject>();
        return !list->IsEmpty() && (!first || !first->IsEmpty());
    }
    const auto* object = value.TryAs<JsonObject>();
    return object ? !object->IsEmpty() : !value.IsNull();
}

static bool IsInRange(int64_t number, const std::string& wanted) {
    if (const auto same = TryParse<int32_t>(wanted)) return *same == number;
    const auto ends = Split(wanted, '-');
    if (ends.size() != 2) return false;
    const auto from = TryParse<int32_t>(ends[0]), to = TryParse<int32_t>(ends[1]);
    return from && to && *from <= number && number <= *to;
}

static bool IsWanted(const JsonValue& value, const std::string& wanted) {
    const bool isAny = EqualsIgnoringCase(wanted, "any");
    switch (value.Kind()) {
    case JsonKind::Array: return value.As<JsonArray>().IsEmpty() ? EqualsIgnoringCase(wanted, "isnull") : isAny;
    case JsonKind::Text: return isAny || value.As<std::string>() == wanted;
    case JsonKind::Integer: return IsInRange(value.As<int64_t>(), wanted);
    case JsonKind::Double: return TryParse<float>(wanted) == static_cast<float>(value.As<double>());
    case JsonKind::Bool: return TryParse<bool>(wanted) == value.As<bool>();
    default: return false;
    }
}

bool IsTriggeredBy(const JsonObject& response, const std::vector<std::string>& path,
                   const std::optional<std::string>& wanted) {
    const JsonValue* value = path.empty() ? nullptr : FindByPath(response, path);
    return value && (wanted ? IsWanted(*value, *wanted) : HasContent(*value));
}

} // namespace ZodaDerira2
