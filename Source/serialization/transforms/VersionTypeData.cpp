#include "serialization/transforms/VersionTypeData.h"

#include "core/logging/QzLogger.h"
#include "runtime/text/Parse.h"
#include "serialization/SerializationException.h"
#include "serialization/binary/CreateObject.h"
#include "serialization/transforms/BuiltinData.h"
#include "serialization/tree/StoredForms.h"

#include <algorithm>
#include <unordered_map>

namespace Qz::Serialization {

using Pointer = std::unique_ptr<VersionTypeData>;

namespace {

class Capturing {
public:
    // If `keepsDefault` is true, a value other than null is captured even if all its members have default values.
    Pointer Capture(const TypeVersionInfo& declared, const Value& value, bool keepsDefault) {
        if (value.IsEmpty() || IsWeakReference(declared)) return {};
        const bool isDeclared = declared.type == &value.GetType();
        const TypeVersionInfo& version = isDeclared ? declared : TypeRegistry::CurrentVersion(value.GetType());
        auto data = std::make_unique<VersionTypeData>();
        data->version = &version;
        if (version.isBuiltin || version.isEnum) {
            const Value stored =
                version.isEnum ? Value(ValueView(*version.enumeration->underlying, Address(value))) : value;
            if (!BuiltinData::Has(stored.GetType()) || (isDeclared && BuiltinData::IsDefault(stored))) return {};
            data->value = stored;
            return data;
        }
        if (version.type->IsHeldByRef()) {
            if (std::find(_around.begin(), _around.end(), Address(value)) != _around.end()) return {};
            _around.push_back(Address(value));
        }
        CaptureMembers(*data, value);
        if (version.isCollection) CaptureElements(*data, value);
        if (version.type->IsHeldByRef()) _around.pop_back();
        if (isDeclared && !keepsDefault && data->members.empty() && data->elements.empty()) return {};
        return data;
    }

private:
    static const void* Address(const ValueView& value) { return value.Address(); }

    Pointer CaptureItem(const TypeVersionInfo& declared, const Value& value) {
        return Capture(declared, value, declared.isAssignableFromNull);
    }
    static void SetMember(VersionTypeData& data, size_t index, Pointer member) {
        if (!member) return;
        data.members.resize(index + 1);
        data.members[index] = std::move(member);
    }

    void CaptureMembers(VersionTypeData& data, Value value) {
        const Place place(value);
        const std::vector<MemberVersionInfo>& members = data.version->members;
        for (size_t i = 0; i < members.size(); ++i)
            if (members[i].version && members[i].kind != MemberKind::Custom)
                SetMember(data, i, CaptureItem(*members[i].version, members[i].Read(place)));
    }

    void CaptureElements(VersionTypeData& data, const ValueView& value) {
        struct Walk {
            Capturing& capturing;
            VersionTypeData& data;
            const ElementAccess& access;
        } walk{*this, data, *value.GetType().ValueStorage()->elements};
        walk.access.walk(value.Address(), &walk, [](void* context, const void* element, const void* mapped) {
            auto& [capturing, target, access] = *static_cast<Walk*>(context);
            const TypeVersionInfo& version = *target.version->element;
            Pointer& captured = target.elements.emplace_back();
            if (!mapped) {
                captured = capturing.CaptureItem(version, access.element->read(element));
                return;
            }
            auto pair = std::make_unique<VersionTypeData>();
            pair->version = &version;
            SetMember(*pair, 0, capturing.CaptureItem(*version.members[0].version, access.element->read(element)));
            SetMember(*pair, 1, capturing.CaptureItem(*version.members[1].version, access.value->read(mapped)));
            if (!pair->members.empty()) captured = std::move(pair);
        });
    }

    std::vector<const void*> _around; // objects that contain the captured value; references back to them are omitted
};

[[noreturn]] void Fail(const TypeVersionInfo& owner, const std::string& path, std::string_view message) {
    throw SerializationDataException(owner.FormatError(path + ' ' + std::string(message)));
}

std::string IndexPath(const std::string& path, size_t index) { return path + '[' + std::to_string(index) + ']'; }

struct LazyDefault {
    std::function<Pointer()> read;
    Pointer data;
};
std::unordered_map<const TypeVersionInfo*, LazyDefault> sDefaults; // guarded by TypeRegistry::Lock()

Value MakeBlank(const TypeVersionInfo& version) {
    const TypeHooks& hooks = version.record->hooks;
    try {
        if (hooks.createBlank) return hooks.createBlank(*version.type);
        return version.type->IsHeldByRef() ? Value(CreateObject(version, &hooks)) : version.type->Zero();
    } catch (const Exception&) {
        Core::QzLogger::LogWarning("Serialization", "no valid constructor for type {0}", version.fullName);
        return {};
    }
}

} // namespace

Pointer VersionTypeData::Capture(const TypeVersionInfo& declared, const Value& value) {
    return Capturing().Capture(declared, value, false);
}

JsonValue VersionTypeData::ToJson(const WriteType& writeType) const {
    JsonObject data{{"type", writeType(*version)}};
    JsonObject recorded;
    for (size_t i = 0; i < members.size(); ++i)
        if (members[i]) recorded.Set(std::to_string(i), members[i]->ToJson(writeType));
    if (!recorded.IsEmpty()) data.Set("members", recorded);
    JsonArray list;
    for (const Pointer& element : elements) list.Add(element ? element->ToJson(writeType) : JsonValue());
    if (!list.IsEmpty()) data.Set("elements", list);
    if (!value.IsEmpty()) data.Set("value", BuiltinData::Write(value));
    return data;
}

Pointer VersionTypeData::FromJson(const JsonValue& data, const TypeVersionInfo& owner, const std::string& path,
                                  const ReadType& readType) {
    if (data.IsNull()) Fail(owner, path, "bad data");
    const auto& object = data.As<JsonObject>();
    auto result = std::make_unique<VersionTypeData>();
    result->version = &readType(object["type"], path + ".type");
    const TypeVersionInfo& version = *result->version;
    if (const JsonValue* members = object.Find("members")) {
        const std::string membersPath = path + ".members";
        if (members->IsNull() || members->As<JsonObject>().IsEmpty())
            Fail(owner, membersPath, "cannot be null or empty");
        for (const auto& [key, member] : members->As<JsonObject>()) {
            const auto index = Parse<uint32_t>(key);
            if (index >= version.members.size())
                Fail(owner, membersPath + '.' + key, "isn't a member of " + version.VersionName());
            result->members.resize(std::max<size_t>(result->members.size(), index + 1));
            result->members[index] = FromJson(member, owner, membersPath + '.' + key, readType);
        }
    }
    if (const JsonValue* elements = object.Find("elements")) {
        const std::string elementsPath = path + ".elements";
        if (elements->IsNull() || elements->As<JsonArray>().IsEmpty())
            Fail(owner, elementsPath, "cannot be null or empty");
        if (!version.isCollection) Fail(owner, elementsPath, version.VersionName() + " is not a collection type");
        for (const JsonValue& element : elements->As<JsonArray>()) {
            const std::string elementPath = IndexPath(elementsPath, result->elements.size());
            result->elements.push_back(element.IsNull() ? Pointer() : FromJson(element, owner, elementPath, readType));
        }
    }
    if (const JsonValue* value = object.Find("value"); value && !value->IsNull()) {
        const Type* type = version.isEnum ? version.enumeration->underlying : version.type;
        if (!type || !BuiltinData::Has(*type)) Fail(owner, path, "a value of a type that isn't builtin");
        result->value = BuiltinData::Read(*type, *value);
    }
    return result;
}

JsonValue VersionTypeData::ChangeTypes(const JsonValue& data, const std::string& path, const ChangeType& change) {
    JsonObject changed = data.As<JsonObject>();
    changed.Set("type", change(changed["type"], path + ".type"));
    if (const auto* members = data["members"].TryAs<JsonObject>())
        for (const auto& [key, member] : *members)
            changed.Edit("members").Edit<JsonObject>().Set(key, ChangeTypes(member, path + ".members." + key, change));
    if (const auto* elements = data["elements"].TryAs<JsonArray>())
        for (size_t i = 0; i < elements->Count(); ++i)
            if (!(*elements)[i].IsNull())
                changed.Edit("elements").Edit<JsonArray>().Edit()[i] =
                    ChangeTypes((*elements)[i], IndexPath(path + ".elements", i), change);
    return changed;
}

ITypeValue& VersionTypeData::Restore(ValueTree& tree, const TypeVersionInfo& declared) const {
    if (IsOptional(declared) && version != &declared) {
        ITypeValue& optional = tree.Make(declared);
        optional.SetItem(0, Restore(tree, *version));
        return optional;
    }
    if (IsPlain(*version)) return value.IsEmpty() ? MakeDefault(tree, *version) : tree.MakeLeaf(*version, value);
    std::vector<ITypeValue*> items;
    for (const Pointer& element : elements)
        items.push_back(element ? &element->Restore(tree, *version->element) : &MakeDefault(tree, *version->element));
    ITypeValue& restored = tree.Make(*version, items);
    for (size_t i = 0; i < version->members.size(); ++i) {
        const TypeVersionInfo* member = version->members[i].version;
        if (!member) continue;
        const bool isRecorded = i < members.size() && members[i];
        restored.SetItem(static_cast<int32_t>(i),
                         isRecorded ? members[i]->Restore(tree, *member) : MakeDefault(tree, *member));
    }
    return restored;
}

const VersionTypeData* VersionTypeData::Of(const TypeVersionInfo& version) {
    std::lock_guard lock(TypeRegistry::Lock());
    if (auto known = sDefaults.find(&version); known != sDefaults.end()) {
        LazyDefault& entry = known->second;
        if (entry.read) entry.data = entry.read();
        entry.read = nullptr;
        return entry.data.get();
    }
    const bool canCreateValue = version.isCurrent && version.type && !version.isBuiltin && !version.isEnum &&
                                !version.isGenericDefinition && !version.type->IsAbstract();
    if (!canCreateValue) return nullptr;
    return (sDefaults[&version].data = Capture(version, MakeBlank(version))).get();
}

const VersionTypeData* VersionTypeData::OfMember(const TypeVersionInfo& version, size_t index) {
    const VersionTypeData* blank = Of(version);
    return blank && index < blank->members.size() ? blank->members[index].get() : nullptr;
}

void VersionTypeData::SetLoader(const TypeVersionInfo& version, std::function<Pointer()> read) {
    std::lock_guard lock(TypeRegistry::Lock());
    sDefaults[&version] = {std::move(read), {}};
}

ITypeValue& MakeDefault(ValueTree& tree, const TypeVersionInfo& version) {
    if (version.isEnum) return tree.MakeLeaf(version, version.enumeration->defaultValue);
    if (version.isAssignableFromNull || IsWeakReference(version)) return tree.MakeLeaf(version, {});
    return version.isBuiltin ? tree.MakeLeaf(version, version.type->Zero()) : tree.Make(version);
}

} // namespace Qz::Serialization
