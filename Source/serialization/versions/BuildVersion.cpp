#include "serialization/versions/BuildVersion.h"

#include "core/algorithms/Sorting.h"
#include "runtime/text/Collation.h"
#include "serialization/Markup.h"
#include "serialization/versions/BuiltinTypes.h"
#include "serialization/versions/Layouts.h"
#include "serialization/versions/TypeNames.h"

#include <cstring>

namespace Qz::Serialization {

namespace {

bool IsCollection(const Type& type) {
    return type.ValueStorage() && type.ValueStorage()->elements && &type != &TypeOf<std::string>();
}

// Returns the hooks from the type's own markup. Pre- and post-hooks of its base classes are added, and called first.
TypeHooks CollectHooks(const Type& type) {
    TypeHooks hooks;
    auto join = [](std::function<void(const Place&)>& calls, const std::function<void(const Place&)>& first) {
        if (!first) return;
        if (!calls)
            calls = first;
        else
            calls = [first, then = std::move(calls)](const Place& value) {
                first(value);
                then(value);
            };
    };
    for (const Type* level = &type; level; level = level->Base()) {
        const auto* markup = level->FindMarkup<SerializedType>();
        if (!markup) continue;
        if (level == &type) {
            hooks = markup->hooks;
            continue;
        }
        if (!markup->preSerializeDeclaredOnly) join(hooks.preSerialize, markup->hooks.preSerialize);
        if (!markup->postDeserializeDeclaredOnly) join(hooks.postDeserialize, markup->hooks.postDeserialize);
        if (!markup->postDeserializeRootDeclaredOnly)
            join(hooks.postDeserializeRoot, markup->hooks.postDeserializeRoot);
        if (!markup->postDeserializeStreamDeclaredOnly)
            join(hooks.postDeserializeStream, markup->hooks.postDeserializeStream);
    }
    return hooks;
}

TypeHooks HooksOf(const TypeLayout& layout, const Type& type) {
    auto call = [&type](std::string_view name) -> std::function<void(const Place&)> {
        const Method* method = name.empty() ? nullptr : type.FindMethod(name);
        if (!method) return {};
        return [method](const Place& value) { method->Invoke(value); };
    };
    TypeHooks hooks = layout.hooks;
    hooks.preSerialize = call(layout.beforeWriting);
    hooks.postDeserialize = call(layout.afterLoading);
    return hooks;
}

bool HasAny(const TypeHooks& hooks) {
    return hooks.create || hooks.createBlank || hooks.load || hooks.loadNode || hooks.write || hooks.preSerialize ||
           hooks.postDeserialize || hooks.postDeserializeRoot || hooks.postDeserializeStream;
}

void SetEnumeration(TypeVersionInfo& version, const Type& type) {
    version.enumeration = std::make_unique<EnumerationData>();
    version.enumeration->underlying = type.UnderlyingType();
    version.enumeration->isFlags = type.IsFlags();
    for (const Enumerator& enumerator : type.Enumerators())
        version.enumeration->values.emplace_back(enumerator.name, static_cast<int32_t>(enumerator.value));
}

Wire RawWire(size_t size) { return size == 4 ? Wire::Raw4 : size == 8 ? Wire::Raw8 : Wire::Raw; }

const Step* AddContent(TypeVersionInfo& owner, Step content) {
    return owner.contents.emplace_back(std::make_unique<Step>(content)).get();
}

// Returns the step for a member or element with this storage. `owner` stores the nested steps.
Step MakeStep(const Storage& storage, TypeVersionInfo& owner) {
    Step step;
    step.storage = &storage;
    if (storage.hold == Hold::Anything) {
        step.wire = Wire::Anything;
        step.version = &TypeRegistry::ObjectVersion();
        return step;
    }
    if (storage.type->Kind() == TypeKind::GenericParameter) return step;
    const TypeRecord* record = TypeRegistry::Find(*storage.type);
    if (!record || !record->current) return step;
    const TypeVersionInfo& version = *record->current;
    switch (storage.hold) {
    case Hold::InPlace:
        step = version.whole;
        step.storage = &storage;
        break;
    case Hold::ByRef:
    case Hold::Weakly:
        step.wire = storage.hold == Hold::ByRef ? Wire::Link : Wire::WeakLink;
        step.version = &version;
        break;
    case Hold::Optional: {
        Step content = MakeStep(*storage.optional->content, owner);
        if (content.wire == Wire::Unknown || storage.optional->content->hold != Hold::InPlace) break;
        step.wire = Wire::Optional;
        step.version = &TypeRegistry::DeclaredVersion(storage);
        step.content = AddContent(owner, content);
        break;
    }
    case Hold::Anything: break;
    }
    return step;
}

Step MakeStep(const MemberVersionInfo& member, TypeVersionInfo& owner) {
    Step step = MakeStep(*member.GetStorage(), owner);
    if (member.field) {
        step.offset = member.field->offset;
        const auto* markup = member.field->FindMarkup<SerializedField>();
        step.keepsObject = markup && markup->keepsObject;
    } else if (step.wire != Wire::Unknown) {
        const Step* content = AddContent(owner, step);
        step = {.wire = Wire::Property,
                .storage = content->storage,
                .version = content->version,
                .property = member.property,
                .content = content};
    }
    return step;
}

void CompleteMembers(TypeVersionInfo& version, const Type& type) {
    const TypeLayout* layout = FindLayout(type);
    version.members = layout ? ListMembers(type, layout->members) : ListMembers(type);
    for (MemberVersionInfo& member : version.members) {
        const Storage& storage = *member.GetStorage();
        version.steps.push_back(MakeStep(member, version));
        if (version.steps.back().wire != Wire::Unknown || storage.type->Kind() == TypeKind::GenericParameter)
            member.version = &TypeRegistry::DeclaredVersion(storage);
    }
}

void CompleteCollection(TypeVersionInfo& version, const Type& type) {
    const ElementAccess& access = *type.ValueStorage()->elements;
    version.steps.push_back(MakeStep(*access.element, version));
    if (!access.value) {
        version.element = &TypeRegistry::DeclaredVersion(*access.element);
        return;
    }
    version.steps.push_back(MakeStep(*access.value, version));
    version.element = &TypeRegistry::PairVersion(TypeRegistry::DeclaredVersion(*access.element),
                                                 TypeRegistry::DeclaredVersion(*access.value));
}

// Adds all interfaces of the type, including inherited ones, without duplicates.
void AddInterfaces(TypeVersionInfo& version, const Type& type) {
    for (const Type* level = &type; level; level = level->Base())
        for (const Type* interface : level->Interfaces()) {
            const TypeVersionInfo* known = &TypeRegistry::CurrentVersion(*interface);
            if (std::find(version.interfaces.begin(), version.interfaces.end(), known) != version.interfaces.end())
                continue;
            version.interfaces.push_back(known);
            AddInterfaces(version, *interface);
        }
}

void Append(std::string& bytes, int32_t word) { bytes.append(reinterpret_cast<const char*>(&word), sizeof word); }

} // namespace

bool CanBeStored(const Type& type) {
    if (FindBuiltinType(type)) return true;
    const auto isPart = [](const Type* part) {
        return part->Kind() == TypeKind::GenericParameter || CanBeStored(*part);
    };
    if (type.ElementType() && !isPart(type.ElementType())) return false;
    // Only the arguments of collections must be serializable. Other generic types may have no members of these types.
    if (IsCollection(type) && !std::all_of(type.GenericArguments().begin(), type.GenericArguments().end(), isPart))
        return false;
    if (type.IsGeneric() && !type.IsGenericDefinition() && !CanBeStored(*type.GenericDefinition())) return false;
    switch (type.Kind()) {
    case TypeKind::Enumeration:
    case TypeKind::Interface: return true;
    case TypeKind::Delegate:
    case TypeKind::GenericParameter: return false;
    default: return FindLayout(type) || IsCollection(type) || type.FindMarkup<SerializedType>();
    }
}

void BeginVersion(TypeVersionInfo& version) {
    const Type& type = *version.type;
    TypeRecord& record = *version.record;
    const BuiltinType* builtin = FindBuiltinType(type);
    const Storage* storage = type.ValueStorage();

    version.isBuiltin = builtin != nullptr;
    version.isInterface = type.Kind() == TypeKind::Interface;
    version.isEnum = type.Kind() == TypeKind::Enumeration;
    version.isArray = type.Kind() == TypeKind::Array && !builtin;
    version.isGeneric = type.IsGeneric();
    version.isGenericDefinition = type.IsGenericDefinition();
    version.whole = {.storage = storage, .version = &version};
    if (builtin) {
        version.whole.wire = builtin->wire;
        version.whole.size = builtin->size;
        version.whole.coding = builtin->coding;
        version.isAssignableFromNull =
            builtin->wire == Wire::Text || type.Kind() == TypeKind::Array || &type == &TypeOf<Object>();
    } else if (version.isEnum) {
        version.whole.wire = RawWire(storage->size);
        version.whole.size = static_cast<uint16_t>(storage->size);
        SetEnumeration(version, type);
    } else if (IsCollection(type) && !FindLayout(type)) {
        version.isCollection = version.isAssignableFromNull = true;
        version.whole.wire = Wire::Collection;
    } else if (storage) {
        version.whole.wire = Wire::Record;
    } else {
        version.isAssignableFromNull = true;
    }
    version.isValueType = !version.isAssignableFromNull;

    for (const Constructor& constructor : type.Constructors())
        if (type.IsHeldByRef() && constructor.parameters.empty()) version.constructor = &constructor;

    const TypeLayout* layout = FindLayout(type);
    record.hooks = layout ? HooksOf(*layout, type) : CollectHooks(type);
    record.hasHooks = HasAny(record.hooks);
}

void CompleteVersion(TypeVersionInfo& version) {
    if (!version.type) return;
    const Type& type = *version.type;
    version.members.clear(); // an earlier failure may have left some members
    version.steps.clear();
    version.parameters.clear();
    version.interfaces.clear();
    if (version.isGeneric && !version.isBuiltin) {
        version.record->definition = TypeRegistry::Find(*type.GenericDefinition());
        version.definition = version.record->definition ? version.record->definition->current : nullptr;
        for (size_t i = 0; i < type.GenericArguments().size(); ++i)
            version.parameters.push_back(
                version.isGenericDefinition
                    ? &TypeRegistry::ParameterVersion(i)
                    : &TypeRegistry::ArgumentVersion(*type.GenericArguments()[i], type.Seed().argumentHolds[i]));
        if (version.isGenericDefinition)
            version.record->definition = nullptr;
        else if (version.definition)
            version.version = version.definition->version;
    }
    if (version.isCollection)
        CompleteCollection(version, type);
    else if (!version.isBuiltin && !version.isEnum && !version.isInterface)
        CompleteMembers(version, type);
    if (!type.IsHeldByRef()) return;
    for (const Type* base = type.Base(); base && base != &TypeOf<Object>() && !version.base; base = base->Base())
        if (const TypeRecord* record = TypeRegistry::Find(*base)) version.base = record->current;
    AddInterfaces(version, type);
    Core::Algorithms::MergeSort(version.interfaces, [](const TypeVersionInfo* a, const TypeVersionInfo* b) {
        return CompareNames(a->fullName, b->fullName) < 0 ? -1 : a != b;
    });
}

std::string MakeHeader(const TypeVersionInfo& version) {
    std::string header;
    if (version.isArray) {
        Append(header, TypeNames::cArray);
        return header + MakeHeader(*version.element);
    }
    const bool isInstance = version.isGeneric && !version.isGenericDefinition && !version.isBuiltin;
    Append(header, isInstance ? version.definition->typeID : version.typeID);
    if (version.isBuiltin) return header;
    Append(header, isInstance ? version.definition->version : version.version);
    if (isInstance)
        for (const TypeVersionInfo* parameter : version.parameters) header += MakeHeader(*parameter);
    return header;
}

} // namespace Qz::Serialization
