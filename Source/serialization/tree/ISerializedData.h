#pragma once
// For objects that keep other values in stored form. Reports of differences between such objects compare these values,
// too:
//
//     Reader Document::GetReader(SerializationContext& context) const { return Reader(context, _savedData); }
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

class ISerializedData {
public:
    virtual ~ISerializedData() = default;
    virtual Reader GetReader(SerializationContext& context) const = 0; // reads one value
};

} // namespace Qz::Serialization
