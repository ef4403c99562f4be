#pragma once
// Describes a command whose fields are all serialized. Use it in the command's .cpp file:
//
//     QZ_SIM_COMMAND(SetPlayerNameCmd, Name)
#include "serialization/Markup.h"
#include "simulation/commands/ISimCommand.h"

#define QZ_SIM_COMMAND(TYPE, ...)                                                                                      \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        type.Implements<::Qz::DeferredSim::ISimCommand>().Mark(::Qz::Serialization::SerializedType());                 \
        type.Constructor<>();                                                                                          \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
