#pragma once
// Describes a command of which every field is stored and sent, in its .cpp file:
//
//     SIM_COMMAND(SetPlayerNameCmd, Name)
#include "QzDeferredSim/commands/ISimCommand.h"
#include "serialization/Markup.h"

#define SIM_COMMAND(TYPE, ...)                                                                                         \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        type.Implements<::Qz::DeferredSim::ISimCommand>().Mark(::Qz::Serialization::SerializedType());                 \
        type.Constructor<>();                                                                                          \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
