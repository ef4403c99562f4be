#include "slots/model/JsonPlace.h"

#include "runtime/text/Parse.h"

namespace ZodaDerira2 {

Ref<JsonPlace> JsonPlace::Of(const Value& value) {
    if (value.Is<JsonValue>()) return New<JsonPlace>(value.As<JsonValue>());
    if (value.Is<JsonObject>()) return New<JsonPlace>(value.As<JsonObject>());
    if (value.Is<JsonArray>()) return New<JsonPlace>(value.As<JsonArray>());
    return {};
}

const JsonValue& JsonPlace::Get() const {
    static const JsonValue sNothing;
    if (!_above) return _document;
    const JsonValue& above = _above->Get();
    if (const auto* list = above.TryAs<JsonArray>()) return _index < list->Count() ? (*list)[_index] : sNothing;
    return above[_key];
}

bool JsonPlace::IsThere() const {
    if (!_above) return true;
    const JsonValue& above = _above->Get();
    if (const auto* list = above.TryAs<JsonArray>()) return _index < list->Count();
    const auto* object = above.TryAs<JsonObject>();
    return object && object->Contains(_key);
}

JsonValue& JsonPlace::Edit() {
    static constexpr int32_t cDeepest = 1000; // stops scripts that nest objects without end
    if (_depth > cDeepest) throw InvalidOperationException("The document is nested too deeply.");
    if (!_above) return _document;
    JsonValue& above = _above->Edit();
    if (!above.Is<JsonArray>()) return above.Edit<JsonObject>().Edit(_key);
    if (_index >= above.As<JsonArray>().Count()) throw IndexOutOfRangeException();
    return above.Edit<JsonArray>().Edit()[_index];
}

Ref<JsonPlace> JsonPlace::Select(std::string_view path) {
    Ref<JsonPlace> place = RefTo(this);
    while (!path.empty() && !place->Get().IsNull()) {
        const bool isInBrackets = path.front() == '[';
        const size_t end = std::min(path.find_first_of(isInBrackets ? "]" : ".[", isInBrackets), path.size());
        std::string_view step = path.substr(isInBrackets, end - isInBrackets);
        path.remove_prefix(std::min(end + (isInBrackets || path.substr(end).starts_with('.')), path.size()));
        if (step.empty() || step == "$") continue;
        if (const auto index = TryParse<uint32_t>(step); isInBrackets && index) {
            if (!place->Get().Is<JsonArray>()) return nullptr;
            place = place->At(*index);
            continue;
        }
        if (isInBrackets && step.size() > 1) step = step.substr(1, step.size() - 2); // removes the quotes
        place = place->At(std::string(step));
    }
    return path.empty() && place->IsThere() ? place : nullptr;
}

} // namespace ZodaDerira2
