#include "slots/config/JsonReader.h"

#include "core/helpers/ValueConversion.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"

namespace ZodaDerira2 {

namespace {

// Holds a temporary value whose type is only known at runtime.
class Temporary {
public:
    explicit Temporary(const Storage& storage)
        : _storage(storage),
          _memory(std::make_unique<std::max_align_t[]>(storage.size / sizeof(std::max_align_t) + 1)) {
        storage.construct(Address());
    }
    Temporary(const Temporary&) = delete;
    ~Temporary() { _storage.destroy(Address()); }
    void* Address() const noexcept { return _memory.get(); }

private:
    const Storage& _storage;
    std::unique_ptr<std::max_align_t[]> _memory;
};

template<class M>
const M* FindIgnoringCase(const Type* type, std::span<const M> (Type::*members)() const, std::string_view name) {
    for (; type; type = type->Base())
        for (const M& member : (type->*members)())
            if (EqualsIgnoringCase(member.name, name)) return &member;
    return nullptr;
}

// Reads `count` numbers separated by commas. Missing numbers are 0.
void ReadNumbers(const std::string& text, float* at, size_t count, float scale) {
    const auto parts = Split(text, ',');
    for (size_t i = 0; i < count; ++i) at[i] = i < parts.size() ? Parse<float>(parts[i]) * scale : 0;
}

bool TakesArrays(const Storage& storage) {
    if (storage.optional) return TakesArrays(*storage.optional->content);
    return (storage.elements && !storage.elements->value) || storage.hold == Hold::Anything ||
           storage.type == &TypeOf<JsonValue>();
}

void LogSeveral(const JsonArray& values, const Type& type) {
    for (const JsonValue& value : values)
        QzLogger::LogError("Slots", "[{0}] -- Getting dictionary of [{1}] -- [System.Collections.Generic.List`1<{1}>]",
                           value.ToString(), type.FullName());
}

} // namespace

Member FindMember(const Type& type, std::string_view name) {
    Member found{type.FindField(name)};
    if (!found.field) found.property = type.FindProperty(name);
    if (!found.field && !found.property) found.field = FindIgnoringCase(&type, &Type::Fields, name);
    if (!found.field && !found.property) found.property = FindIgnoringCase(&type, &Type::Properties, name);
    if (found.property && !found.property->setter) found.property = nullptr;
    return found;
}

void SetProperty(const Place& target, const Property& property, const std::function<void(void* at)>& fill) {
    const Storage& storage = *property.setter->parameters.back().storage;
    const Temporary value(storage);
    fill(value.Address());
    property.Write(target, storage.read(value.Address()));
}

// Returns the name of the member that `key` sets, or an empty name if Overrides maps a different key to that member.
std::string_view JsonReader::MemberOf(const Type& type, const std::string& key) const {
    bool isElsewhere = false;
    for (const Override& change : Overrides) {
        if (change.type != &type) continue;
        if (EqualsIgnoringCase(change.key, key)) return change.member;
        isElsewhere |= EqualsIgnoringCase(change.member, key);
    }
    return isElsewhere ? std::string_view() : key;
}

size_t JsonReader::Read(const Place& target, const JsonObject& members) const {
    size_t taken = 0;
    for (const auto& [key, value] : members)
        At("." + key, [&] { taken += ReadMember(target, MemberOf(target.GetType(), key), value); });
    return taken;
}

bool JsonReader::ReadMember(const Place& target, std::string_view name, const JsonValue& value) const {
    if (value.IsNull()) return false;
    const auto [field, property] = FindMember(target.GetType(), name);
    if (field)
        Read(const_cast<void*>(field->AddressIn(target)), *field->storage, value);
    else if (property)
        SetProperty(target, *property,
                    [&](void* at) { Read(at, *property->setter->parameters.back().storage, value); });
    else
        return false;
    return true;
}

void JsonReader::Read(void* at, const Storage& storage, const JsonValue& value) const {
    const Type& type = *storage.type;
    if (value.IsNull()) return;
    if (value.Is<JsonArray>() && !TakesArrays(storage)) return Read(at, storage, value.As<JsonArray>()[0]);
    if (&type == &TypeOf<JsonValue>()) return storage.write(at, value);
    if (&type == &TypeOf<JsonObject>()) return storage.write(at, value.As<JsonObject>());
    if (storage.hold == Hold::Anything) return storage.write(at, PlainValue(value));
    if (storage.optional) return Read(storage.optional->emplace(at), *storage.optional->content, value);
    if (storage.elements && storage.elements->value) return ReadEntries(at, storage, value.As<JsonObject>());
    if (storage.elements) return ReadElements(at, storage, value);
    if (const std::string* text = value.TryAs<std::string>()) return ReadText(at, type, *text);
    if (storage.ref) {
        const auto made = type.New().As<Ref<Object>>();
        storage.ref->set(at, made.Get());
        Read(Place(*made), value.As<JsonObject>());
    } else if (type.Kind() == TypeKind::Record && value.Is<JsonObject>()) {
        Read(Place(type, at), value.As<JsonObject>());
    } else {
        const Type& scalar = type.UnderlyingType() ? *type.UnderlyingType() : type;
        storage.write(at, ConvertScalar(PlainValue(value), scalar));
    }
}

void JsonReader::ReadText(void* at, const Type& type, const std::string& text) const {
    if (&type == &TypeOf<Vec3>()) return ReadNumbers(text, &static_cast<Vec3*>(at)->x, 3, 1);
    if (&type == &TypeOf<Vec2>()) return ReadNumbers(text, &static_cast<Vec2*>(at)->x, 2, 1);
    if (&type == &TypeOf<Color>()) {
        static_cast<Color*>(at)->a = 1;
        return ReadNumbers(text, &static_cast<Color*>(at)->r, 3, 1 / 255.0f);
    }
    for (const Enumerator& enumerator : type.Enumerators())
        if (EqualsIgnoringCase(enumerator.name, text)) return type.ValueStorage()->assign(at, &enumerator.value);
    const Type& scalar = type.UnderlyingType() ? *type.UnderlyingType() : type;
    const Value converted = ConvertScalar(Value(text), scalar); // throws for objects, which have no ValueStorage()
    type.ValueStorage()->write(at, converted);
}

void JsonReader::ReadElements(void* at, const Storage& storage, const JsonValue& value) const {
    const ElementAccess& access = *storage.elements;
    const JsonArray items = value.Is<JsonArray>() ? value.As<JsonArray>() : JsonArray{value};
    access.clear(at);
    for (size_t i = 0; i < items.Count(); ++i)
        At("[" + std::to_string(i) + "]", [&] {
            const Temporary element(*access.element);
            Read(element.Address(), *access.element, items[i]);
            access.add(at, element.Address(), nullptr);
        });
}

void JsonReader::ReadEntries(void* at, const Storage& storage, const JsonObject& entries) const {
    const ElementAccess& access = *storage.elements;
    access.clear(at);
    for (const auto& [key, value] : entries)
        At("." + key, [&] {
            const auto* several = TakesArrays(*access.value) ? nullptr : value.TryAs<JsonArray>();
            if (several && several->Count() != 1) return LogSeveral(*several, *access.value->type);
            const Temporary name(*access.element), entry(*access.value);
            Read(name.Address(), *access.element, key);
            Read(entry.Address(), *access.value, value);
            access.add(at, name.Address(), entry.Address());
        });
}

} // namespace ZodaDerira2
