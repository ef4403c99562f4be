#include "engine/templates/IgnoredKeys.h"

#include "runtime/text/Strings.h"

namespace Qz::Engine {

QZ_RECORD(IgnoredKeys, names)

bool IsIgnored(const Type& type, std::string_view key) {
    for (const Type* t = &type; t; t = t->Base()) {
        const auto* ignored = t->FindMarkup<IgnoredKeys>();
        if (ignored &&
            std::ranges::any_of(ignored->names, [&](const auto& name) { return EqualsIgnoringCase(name, key); }))
            return true;
    }
    return false;
}

} // namespace Qz::Engine
