#pragma once
// Describes a component in one line of its .cpp file, with its base class and the fields that templates can set.
//
//     QZ_COMPONENT(Mask, Component, _radius, _isShown)
//
// The second list contains methods that clips, scripts and events in templates can call by name. It may be followed by
// keys without effect (see IgnoredKeys.h):
//
//     QZ_COMPONENT_WITH_METHODS(Mask, Component, (_radius, _isShown), (Open, Close), "_texture")
#include "engine/scene/Component.h"
#include "engine/templates/IgnoredKeys.h"

#define QZ_COMPONENT(TYPE, BASE, ...)                                                                                  \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        type.Base<BASE>();                                                                                             \
        if constexpr (!std::is_abstract_v<TYPE>) type.Constructor<>();                                                 \
        QZ_EACH(QZ_RECORD_FIELD, __VA_ARGS__)                                                                          \
    }
#define QZ_COMPONENT_WITH_METHODS(TYPE, BASE, FIELDS, METHODS, ...)                                                    \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        type.Base<BASE>();                                                                                             \
        if constexpr (!std::is_abstract_v<TYPE>) type.Constructor<>();                                                 \
        QZ_EACH(QZ_RECORD_FIELD, QZ_WITHOUT_PARENS FIELDS)                                                             \
        QZ_EACH(QZ_COMPONENT_METHOD, QZ_WITHOUT_PARENS METHODS)                                                        \
        __VA_OPT__(type.Mark(::Qz::Engine::IgnoredKeys{{__VA_ARGS__}});)                                               \
    }
#define QZ_COMPONENT_METHOD(NAME) type.Method(#NAME, &Self::NAME);
