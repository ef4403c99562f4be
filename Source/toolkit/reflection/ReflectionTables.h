#pragma once
// The types and members that a ReflectionCacheBinaryStore refers to. Each is listed once, and the rest of the store
// refers to it by its index.
#include "runtime/io/ByteReader.h"
#include "runtime/types/Members.h"

namespace Qz::Core::TypeCache {

struct ReflectionTables {
    // An entry is null if the program doesn't have that type or member.
    std::vector<const Type*> types;
    std::vector<const Method*> methods;
    std::vector<const Property*> properties;
    std::vector<const Field*> fields;

    // Returns the index of a type or member in its table, and adds it if it is new. Adding a member also adds the types
    // that it refers to, such as those of its parameters.
    int32_t Store(const Type* type);
    int32_t Store(const Method* method);
    int32_t Store(const Property* property);
    int32_t Store(const Field* field);

    void Write(ByteWriter& writer) const;
    static ReflectionTables Read(ByteReader& reader);
};

} // namespace Qz::Core::TypeCache
