#include "serialization/versions/MemberVersionInfo.h"

#include "core/algorithms/Sorting.h"
#include "runtime/text/Collation.h"
#include "serialization/Markup.h"
#include "serialization/SerializationException.h"

namespace Qz::Serialization {

const Storage* MemberVersionInfo::GetStorage() const {
    if (field) return field->storage;
    return property ? property->getter.result : nullptr;
}

Value MemberVersionInfo::Read(const Place& instance) const {
    if (field) return field->Read(instance);
    if (property) return property->Read(instance);
    throw SerializationException("unable to retrieve member " + name);
}

void MemberVersionInfo::Write(const Place& instance, const Value& value) const {
    if (field)
        field->Write(instance, value);
    else if (property && property->setter)
        property->Write(instance, value);
    else
        throw SerializationException("unable to assign member " + name);
}

namespace {

// Returns the size in bits of a number or an enumeration, and the same large size for everything else.
int32_t SizeOf(const Storage& storage) {
    constexpr int32_t cLarge = INT32_MAX;
    if (storage.hold != Hold::InPlace) return cLarge;
    const Type& type = storage.type->UnderlyingType() ? *storage.type->UnderlyingType() : *storage.type;
    static constexpr const Type* cNumbers[] = {
        &TypeOf<uint8_t>(),  &TypeOf<int8_t>(),  &TypeOf<char16_t>(), &TypeOf<int16_t>(),
        &TypeOf<uint16_t>(), &TypeOf<int32_t>(), &TypeOf<uint32_t>(), &TypeOf<int64_t>(),
        &TypeOf<uint64_t>(), &TypeOf<float>(),   &TypeOf<double>(),
    };
    if (&type == &TypeOf<bool>()) return 1;
    if (type.FullName() == "System.Decimal") return 128;
    for (const Type* number : cNumbers)
        if (number == &type) return static_cast<int32_t>(storage.size) * 8;
    return cLarge;
}

int32_t CompareMembers(const MemberVersionInfo& a, const MemberVersionInfo& b) {
    if (a.depth != b.depth) return a.depth > b.depth ? -1 : 1;
    const int32_t sizeOfA = SizeOf(*a.GetStorage()), sizeOfB = SizeOf(*b.GetStorage());
    if (sizeOfA != sizeOfB) return sizeOfA < sizeOfB ? -1 : 1;
    const auto names = CompareNames(a.name, b.name);
    return names < 0 ? -1 : names > 0;
}

const Type* BaseAt(const Type& type, int32_t depth) {
    const Type* base = &type;
    for (; base && depth > 0; --depth) base = base->Base();
    return base;
}

} // namespace

std::vector<MemberVersionInfo> ListMembers(const Type& type) {
    const Type& sorted = type.IsGeneric() ? *type.GenericDefinition() : type;
    std::vector<MemberVersionInfo> members;
    int32_t depth = 0;
    for (const Type* level = &sorted; level; level = level->Base(), ++depth) {
        for (const Field& field : level->Fields())
            if (field.FindMarkup<SerializedField>())
                members.push_back({.name = field.name, .depth = depth, .kind = MemberKind::Field, .field = &field});
        for (const Property& property : level->Properties()) {
            // A property that a derived class describes again is still the same member.
            const bool isKnown = std::any_of(members.begin(), members.end(), [&](const MemberVersionInfo& member) {
                return member.property && member.name == property.name;
            });
            if (!isKnown && property.FindMarkup<SerializedProperty>())
                members.push_back(
                    {.name = property.name, .depth = depth, .kind = MemberKind::Property, .property = &property});
        }
    }
    Core::Algorithms::MergeSort(members, CompareMembers);
    if (&sorted == &type) return members;

    for (MemberVersionInfo& member : members) {
        const Type* level = BaseAt(type, member.depth);
        if (member.field) member.field = level->FindField(member.name);
        if (member.property) member.property = level->FindProperty(member.name);
    }
    return members;
}

std::vector<MemberVersionInfo> ListMembers(const Type& type, std::span<const std::string_view> names) {
    std::vector<MemberVersionInfo> members;
    for (std::string_view name : names) {
        MemberVersionInfo& member = members.emplace_back();
        member.name = name;
        member.field = type.FindField(name);
        if (!member.field) member.property = type.FindProperty(name);
        if (!member.field && !member.property)
            throw SerializationException(type.FullName() + " describes no member " + member.name);
        member.kind = member.field ? MemberKind::Field : MemberKind::Property;
        const Type* declaringType = member.field ? member.field->declaringType : member.property->declaringType;
        member.depth = 0;
        for (const Type* level = &type; level != declaringType; level = level->Base()) ++member.depth;
    }
    return members;
}

} // namespace Qz::Serialization
