#pragma once
// Interface for objects that contain other values in serialized form. ITypeValue::FindDifferences() also compares these
// values:
//
//     Reader Document::GetReader(SerializationContext& context) const { return Reader(context, _savedData); }
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

class ISerializedData {
public:
    virtual ~ISerializedData() = default;
    virtual Reader GetReader(SerializationContext& context) const = 0; // returns a reader for one value
};

} // namespace Qz::Serialization
