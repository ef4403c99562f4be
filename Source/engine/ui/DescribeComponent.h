#pragma once
// A component's description in one line of its .cpp file: its base, and the fields that templates set.
//
//     QZ_COMPONENT(Mask, Component, _radius, _isShown)
#include "engine/scene/Component.h"

#define QZ_COMPONENT(TYPE, BASE, ...)                                                                                  \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        type.Base<BASE>();                                                                                             \
        if constexpr (!std::is_abstract_v<TYPE>) type.Constructor<>();                                                 \
        QZ_EACH(QZ_RECORD_FIELD, __VA_ARGS__)                                                                          \
    }
