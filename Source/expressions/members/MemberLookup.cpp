#include "expressions/members/MemberLookup.h"

#include "expressions/Conversions.h"

namespace Qz::Express {

namespace {

bool IsReadable(const Property& property) { return property.getter.parameters.empty(); }

// If several interfaces have the property, a derived interface takes precedence over its bases. Among unrelated
// interfaces, the first one takes precedence.
const Property* FindInterfaceProperty(const Type& type, std::string_view name) {
    const Property* best = nullptr;
    for (const Type* at = &type; at; at = at->Base())
        for (const Type* interface : at->Interfaces()) {
            const Property* found = nullptr;
            for (const Property& property : interface->Properties())
                if (property.name == name && IsReadable(property)) found = &property;
            if (!found) found = FindInterfaceProperty(*interface, name);
            if (found && (!best || found->declaringType->IsA(*best->declaringType))) best = found;
        }
    return best;
}

} // namespace

FoundMember FindMember(const Type& type, std::string_view name) {
    if (const Property* property = type.FindProperty(name); property && IsReadable(*property)) return {{}, property};
    if (const Property* property = FindInterfaceProperty(type, name)) return {{}, property};
    if (const Property* property = FindPlatformProperty(type, name)) return {{}, property};
    const bool isPrivate = name.starts_with('_') || name.starts_with("m_");
    return {isPrivate ? nullptr : type.FindField(name)};
}

const Property* FindIndexer(const Type& type, const Type& index) {
    for (const Type* at = &type; at; at = at->Base())
        for (const Property& property : at->Properties())
            if (property.getter.parameters.size() == 1 &&
                CanConvertTo(index, *property.getter.parameters[0].storage->type))
                return &property;
    for (const Type* at = &type; at; at = at->Base())
        for (const Type* interface : at->Interfaces())
            if (const Property* property = FindIndexer(*interface, index)) return property;
    return nullptr;
}

} // namespace Qz::Express
