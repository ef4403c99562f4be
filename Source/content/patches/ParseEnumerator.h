#pragma once
// Parses the exact name or the number of an enumerator: ParseEnumerator<Suit>("Hearts"). Returns nullopt for any other
// string.
#include "runtime/text/Parse.h"
#include "runtime/types/Members.h"

#include <algorithm>

namespace DCC::Shared {

template<class E> std::optional<E> ParseEnumerator(std::string_view text) {
    const auto enumerators = Qz::TypeOf<E>().Enumerators();
    const auto named = std::ranges::find(enumerators, text, &Qz::Enumerator::name);
    if (named != enumerators.end()) return static_cast<E>(named->value);
    if (const auto number = Qz::TryParse<std::underlying_type_t<E>>(text)) return static_cast<E>(*number);
    return {};
}

} // namespace DCC::Shared
