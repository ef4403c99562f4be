#include "slots/game/StoredValues.h"

#include "runtime/text/Parse.h"

namespace ZodaDerira2 {

static constexpr const char* cTrue = "True";

int64_t GetLong(const Preferences& stored, std::string_view key, int64_t byDefault) {
    return TryParse<int64_t>(stored.GetText(key)).value_or(byDefault);
}
void SetLong(Preferences& stored, std::string_view key, int64_t value) { stored.SetText(key, std::to_string(value)); }

bool GetBool(const Preferences& stored, std::string_view key, bool byDefault) {
    return stored.Has(key) ? stored.GetText(key) == cTrue : byDefault;
}
void SetBool(Preferences& stored, std::string_view key, bool value) { stored.SetText(key, value ? cTrue : "False"); }

} // namespace ZodaDerira2
