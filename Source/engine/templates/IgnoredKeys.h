#pragma once
// Keys that templates and configurations may contain for a type, although they have no effect. All other unknown keys
// are errors.
//
//     type.Mark(IgnoredKeys{{"_text", "_dark"}});
//     QZ_COMPONENT_IGNORING(Lamp, Component, (_seconds, _color), "_text", "_dark")      // or all in one line
#include "runtime/types/Describe.h"

namespace Qz::Engine {

struct IgnoredKeys {
    static void Describe(DescriptionOf<IgnoredKeys>& type);
    std::vector<std::string> names;
};

bool IsIgnored(const Type& type, std::string_view key); // case-insensitive

} // namespace Qz::Engine

#define QZ_COMPONENT_IGNORING(TYPE, BASE, FIELDS, ...)                                                                 \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        type.Base<BASE>();                                                                                             \
        if constexpr (!std::is_abstract_v<TYPE>) type.Constructor<>();                                                 \
        QZ_EACH(QZ_RECORD_FIELD, QZ_WITHOUT_PARENS FIELDS)                                                             \
        type.Mark(::Qz::Engine::IgnoredKeys{{__VA_ARGS__}});                                                           \
    }
#define QZ_WITHOUT_PARENS(...) __VA_ARGS__
