#pragma once
// The types and members that a ReflectionCacheBinaryStore refers to, each listed once. The rest of the store only
// contains their indexes in these lists.
#include "runtime/io/ByteReader.h"
#include "runtime/types/Members.h"

namespace Qz::Core::TypeCache {

struct ReflectionTables {
    // An entry is null if this program has no such type or member.
    std::vector<const Type*> types;
    std::vector<const Method*> methods;
    std::vector<const Property*> properties;
    std::vector<const Field*> fields;

    // Returns the type's index in the table. A new type is added at the end, after the types that it refers to.
    int32_t Store(const Type* type);
    int32_t Store(const Method* method);
    int32_t Store(const Property* property);
    int32_t Store(const Field* field);

    void Write(ByteWriter& writer) const;
    static ReflectionTables Read(ByteReader& reader);
};

} // namespace Qz::Core::TypeCache
