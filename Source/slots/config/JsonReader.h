#pragma once
// Reads the JSON of slot machines' configurations and of the host's replies into the described members of objects.
//
//     JsonReader().Read(Place(*strategy), config.MetaData);
//
// Unknown members are skipped, and so are nulls. Names may differ in case. A single value is read as a list of one, and
// a string as any number or flag. "1.5,2" is a vector, "255,0,0" a colour. Where one value is expected, the first
// element of a list is used; but a dictionary leaves out entries with several elements. A value that doesn't fit throws
// an exception that says where it is: see PlacedMessage in engine/templates/FieldReader.h.
#include "engine/templates/FieldReader.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class JsonReader {
public:
    // A member of one type that is read under another name.
    struct Override {
        const Type* type;
        std::string member, key;
    };
    std::vector<Override> Overrides;

    size_t Read(const Place& target, const JsonObject& members) const; // returns how many were read
    // Returns false if there is no such field or settable property, or if the value is null.
    bool ReadMember(const Place& target, std::string_view name, const JsonValue& value) const;
    void Read(void* at, const Storage& storage, const JsonValue& value) const;

private:
    std::string_view MemberOf(const Type& type, const std::string& key) const;
    void ReadText(void* at, const Type& type, const std::string& text) const;
    void ReadElements(void* at, const Storage& storage, const JsonValue& value) const;
    void ReadEntries(void* at, const Storage& storage, const JsonObject& entries) const;
};

// The field or property with that name, or else one whose name only differs in case. Both are null if there is none.
struct Member {
    const Field* field = nullptr;
    const Property* property = nullptr; // one that can be set
};
Member FindMember(const Type& type, std::string_view name);

// Sets a property, which has no memory of its own, to the value that `fill` writes into temporary memory.
void SetProperty(const Place& target, const Property& property, const std::function<void(void* at)>& fill);

} // namespace ZodaDerira2
