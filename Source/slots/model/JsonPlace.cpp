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
    if (!_parent) return _document;
    const JsonValue& parent = _parent->Get();
    if (const auto* list = parent.TryAs<JsonArray>()) return _index < list->Count() ? (*list)[_index] : sNothing;
    return parent[_key];
}

bool JsonPlace::IsThere() const {
    if (!_parent) return true;
    const JsonValue& parent = _parent->Get();
    if (const auto* list = parent.TryAs<JsonArray>()) return _index < list->Count();
    const auto* object = parent.TryAs<JsonObject>();
    return object && object->Contains(_key);
}

JsonValue& JsonPlace::Edit() {
    static constexpr int32_t cMaxDepth = 1000; // stops scripts that nest objects infinitely
    if (_depth > cMaxDepth) throw InvalidOperationException("The document is nested too deeply.");
    if (!_parent) return _document;
    JsonValue& parent = _parent->Edit();
    if (!parent.Is<JsonArray>()) return parent.Edit<JsonObject>().Edit(_key);
    if (_index >= parent.As<JsonArray>().Count()) throw IndexOutOfRangeException();
    return parent.Edit<JsonArray>().Edit()[_index];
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
