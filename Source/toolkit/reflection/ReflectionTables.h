#pragma once
// The types and members that a ReflectionCacheBinaryStore names, each once: everything else in it is a position in one
// of these lists.
#include "runtime/io/ByteReader.h"
#include "runtime/types/Members.h"

namespace Qz::Core::TypeCache {

struct ReflectionTables {
    // An entry is null where this program has no such type or member.
    std::vector<const Type*> types;
    std::vector<const Method*> methods;
    std::vector<const Property*> properties;
    std::vector<const Field*> fields;

    // Gives the type's position in the table. A new type comes last, after the types that it mentions.
    int32_t Store(const Type* type);
    int32_t Store(const Method* method);
    int32_t Store(const Property* property);
    int32_t Store(const Field* field);

    void Write(ByteWriter& writer) const;
    static ReflectionTables Read(ByteReader& reader);
};

} // namespace Qz::Core::TypeCache
