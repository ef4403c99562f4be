#include "slots/model/WritableModel.h"

#include "core/helpers/ValueConversion.h"

namespace ZodaDerira2 {

QZ_RECORD(WritableModelEventData, key, data)

// Returns whether both values refer to the same object, string, list or record. Always returns false for plain numbers.
static bool IsSame(const Value& a, const Value& b) { return ValueView(a).Address() == ValueView(b).Address(); }

void WritableModel::Set(std::string_view key, Value value) {
    Entry* entry = _entries.Find(key);
    if (entry && !entry->handlers.empty() && !IsSame(entry->value, value)) {
        for (const EventHandler& handler : std::vector(entry->handlers)) handler(value);
        entry = nullptr; // the handlers may have added or removed entries
    }
    if (!entry) entry = &_entries[key];
    entry->memory.Set(SizeOf(value) + key.size());
    entry->value = std::move(value);
}

void WritableModel::Unset(std::string_view key) { _entries.Remove(key); }

const Value* WritableModel::Find(std::string_view key) const {
    const Entry* entry = _entries.Find(key);
    return entry ? &entry->value : nullptr;
}

int64_t WritableModel::GetAsLong(std::string_view key) const {
    const Value* value = Find(key);
    return value && !value->IsEmpty() ? ConvertTo<int64_t>(*value) : 0;
}

void WritableModel::OnChange(std::string_view key, EventHandler handler) {
    _entries[key].handlers.push_back(std::move(handler));
}
void WritableModel::RemoveOnChange(std::string_view key, const EventHandler& handler) {
    if (Entry* entry = _entries.Find(key)) std::erase(entry->handlers, handler);
}

} // namespace ZodaDerira2
