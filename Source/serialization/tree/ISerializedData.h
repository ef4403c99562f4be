#pragma once
// For objects that keep values in their stored form. Reports about stored data look into them:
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
