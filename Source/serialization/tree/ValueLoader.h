#pragma once
// Creates values from the nodes of a value tree (ITypeValue.h).
#include "serialization/binary/LoadObject.h"
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

class ValueLoader {
public:
    // If `existing` is given, fills this object instead of creating a new one. Throws if its type differs from that of
    // the value.
    static Value Load(ITypeValue& value, Object* existing = nullptr);
    // Loads a root value. `header` is the length or reference in front of it. Exceptions contain the path to the member
    // that failed as "deserialization_stack".
    static Value LoadRoot(ITypeValue& root, int32_t header);
    static void LoadInto(ITypeValue& value, const Storage& storage, void* place, bool keepsObject);

private:
    class NestingLevel;
    class LoadingMark;
    class Items;

    static ITypeValue& ToCurrent(ITypeValue& value);
    static std::optional<Value> FindExisting(ITypeValue& value);
    static Value Make(ITypeValue& value, Object* existing);
    static Value MakeObject(ITypeValue& value, Object* existing);
    static void Fill(ITypeValue& value, void* place);
    static void FillMembers(ITypeValue& value, void* instance);
    static void FillElements(ITypeValue& value, void* collection);
    static LoadObject ReadParts(ITypeValue& value);
};

} // namespace Qz::Serialization
