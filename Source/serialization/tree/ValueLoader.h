#pragma once
// Creates values from nodes (ITypeValue.h).
#include "serialization/binary/LoadObject.h"
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

class ValueLoader {
public:
    // An object is loaded into `existing`, if that is given. Throws if it has another type.
    static Value Load(ITypeValue& value, Object* existing = nullptr);
    // Loads a root value of the stream. `header` is the length or reference in front of it. Exceptions name the path to
    // the member that caused them as "deserialization_stack".
    static Value LoadRoot(ITypeValue& root, int32_t header);
    static void LoadInto(ITypeValue& value, const Storage& storage, void* place, bool keepsObject);

private:
    class Level;
    class Busy;
    class Items;

    static ITypeValue& Current(ITypeValue& value);
    static std::optional<Value> Find(ITypeValue& value);
    static Value Make(ITypeValue& value, Object* existing);
    static Value MakeObject(ITypeValue& value, Object* existing);
    static void Fill(ITypeValue& value, void* place);
    static void FillMembers(ITypeValue& value, void* instance);
    static void FillElements(ITypeValue& value, void* collection);
    static LoadObject ReadParts(ITypeValue& value);
};

} // namespace Qz::Serialization
