#include "slots/strategies/IgnoredKeys.h"

namespace ZodaDerira2 {

QZ_RECORD(IgnoredKeys, names)

bool IsIgnored(const Type& strategy, std::string_view key) {
    for (const Type* type = &strategy; type; type = type->Base()) {
        const auto* ignored = type->FindMarkup<IgnoredKeys>();
        if (ignored &&
            std::ranges::any_of(ignored->names, [&](const auto& name) { return EqualsIgnoringCase(name, key); }))
            return true;
    }
    return false;
}

} // namespace ZodaDerira2
