#pragma once
// Reads JSON from slot machine configurations and the host's replies into the described members of objects.
//
//     JsonReader().Read(Place(*strategy), config.MetaData);
//
// Unknown members and nulls are skipped. Names are case-insensitive. Single values can be read as lists with one
// element, and strings as numbers or booleans. "1.5,2" is read as a vector, and "255,0,0" as a colour. If a single
// value is expected, the first element of a list is used. Dictionary entries are the exception: they are skipped unless
// their list has exactly one element. If a value can't be converted, an exception with the value's location is thrown:
// see MessageWithPlace in engine/templates/FieldReader.h.
#include "engine/templates/FieldReader.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class JsonReader {
public:
    // A member of a specific type that is read from a different key.
    struct Override {
        const Type* type;
        std::string member, key;
    };
    std::vector<Override> Overrides;

    size_t Read(const Place& target, const JsonObject& members) const; // returns the number of members that were read
    // Returns false if there is no such field or settable property, or if the value is null.
    bool ReadMember(const Place& target, std::string_view name, const JsonValue& value) const;
    void Read(void* at, const Storage& storage, const JsonValue& value) const;

private:
    std::string_view MemberOf(const Type& type, const std::string& key) const;
    void ReadText(void* at, const Type& type, const std::string& text) const;
    void ReadElements(void* at, const Storage& storage, const JsonValue& value) const;
    void ReadEntries(void* at, const Storage& storage, const JsonObject& entries) const;
};

// The result of FindMember(): the field or property with the given name. If there is no exact match, case is ignored.
// Both are null if there is no match at all.
struct Member {
    const Field* field = nullptr;
    const Property* property = nullptr; // a property that can be set
};
Member FindMember(const Type& type, std::string_view name);

// Sets a property to the value that `fill` writes to temporary memory, because properties have no memory of their own.
void SetProperty(const Place& target, const Property& property, const std::function<void(void* at)>& fill);

} // namespace ZodaDerira2
