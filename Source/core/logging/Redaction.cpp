#include "core/logging/Redaction.h"

#include "runtime/text/Strings.h"

#include <algorithm>

namespace Qz::Core {

// A member is secret if its name contains any of these strings, regardless of case.
static constexpr std::string_view cSecret[] = {
    "name",  "mail", "receipt", "purchase", "transaction", "additional", "payload",     "password",
    "token", "text", "message", "doc",      "provider",    "chat",       "description", "motd"};

static bool IsSecret(std::string_view member) {
    const std::string name = ToLower(member);
    return std::ranges::any_of(cSecret, [&](std::string_view part) { return name.find(part) != name.npos; });
}

JsonValue WithoutSecrets(const JsonValue& json) {
    if (const auto* object = json.TryAs<JsonObject>()) {
        JsonObject shown;
        for (const auto& [name, value] : *object)
            if (!IsSecret(name)) shown.Set(name, WithoutSecrets(value));
        return shown;
    }
    if (const auto* array = json.TryAs<JsonArray>()) {
        JsonArray shown;
        for (const JsonValue& item : *array) shown.Add(WithoutSecrets(item));
        return shown;
    }
    return json;
}

} // namespace Qz::Core
