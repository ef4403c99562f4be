#pragma once
// Fills what a type describes from JSON as slot machines write it: configurations and the host's replies.
//
//     JsonReader().Read(Place(*strategy), config.MetaData);
//
// Members without a counterpart are skipped, and so are nulls; a name is also found in another case. A single value
// does for a list of one, and a text for any number or flag. "1.5,2" is a vector, "255,0,0" a colour. Where one value
// is wanted, a list gives its first; but a dictionary leaves out the entries that have several. What doesn't fit raises
// an exception with its place: see PlacedMessage in engine/templates/FieldReader.h.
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

    size_t Read(const Place& target, const JsonObject& members) const; // how many of them it has taken
    // Whether there was such a member, as a field or a property that can be set.
    bool ReadMember(const Place& target, std::string_view name, const JsonValue& value) const;
    void Read(void* at, const Storage& storage, const JsonValue& value) const;

private:
    std::string_view MemberOf(const Type& type, const std::string& key) const;
    void ReadText(void* at, const Type& type, const std::string& text) const;
    void ReadElements(void* at, const Storage& storage, const JsonValue& value) const;
    void ReadEntries(void* at, const Storage& storage, const JsonObject& entries) const;
};

// The field or property of that name, if need be in another case; both null if there is none.
struct Member {
    const Field* field = nullptr;
    const Property* property = nullptr; // one that can be set
};
Member FindMember(const Type& type, std::string_view name);

// Gives room to a described property that has no place of its own, and sets it to what `fill` puts there.
void SetProperty(const Place& target, const Property& property, const std::function<void(void* at)>& fill);

} // namespace ZodaDerira2
