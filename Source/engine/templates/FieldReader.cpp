#include "engine/templates/FieldReader.h"

#include "core/helpers/ValueConversion.h"
#include "engine/templates/IgnoredKeys.h"

namespace Qz::Engine {

std::string MessageWithPlace(const Exception& e) {
    const auto place = e.Data().find("place");
    return place == e.Data().end() || place->second.empty() ? e.Message() : place->second + ": " + e.Message();
}

Value PlainValue(const JsonValue& value) {
    switch (value.Kind()) {
    case JsonKind::Null: return {};
    case JsonKind::Bool: return value.As<bool>();
    case JsonKind::Integer: return value.As<int64_t>();
    case JsonKind::Unsigned: return value.As<uint64_t>();
    case JsonKind::Double: return value.As<double>();
    case JsonKind::Text: return value.As<std::string>();
    default: throw FormatException("A single value is expected here, not " + std::string(NameOf(value.Kind())) + ".");
    }
}

Ref<Object> FieldReader::Load(const Type& type, const std::string& path) const {
    const auto loader = _loaders.find(&type);
    return loader != _loaders.end() ? loader->second(path) : nullptr;
}

void FieldReader::Read(const Place& target, const JsonObject& fields) {
    for (const auto& [name, value] : fields)
        At("." + name, [&] {
            const Field* field = target.GetType().FindField(name);
            if (!field && IsIgnored(target.GetType(), name)) return;
            if (!field) throw KeyNotFoundException(target.GetType().FullName() + " has no field " + name + ".");
            Read(const_cast<void*>(field->AddressIn(target)), *field->storage, value);
        });
}

void FieldReader::Read(void* at, const Storage& storage, const JsonValue& value) {
    const Type& type = *storage.type;
    const std::string* text = value.TryAs<std::string>();
    if (storage.hold == Hold::Anything) return storage.write(at, PlainValue(value));
    if (storage.optional) {
        if (value.IsNull()) return storage.optional->reset(at);
        return Read(storage.optional->emplace(at), *storage.optional->content, value);
    }
    if (storage.ref && value.IsNull()) return storage.ref->set(at, nullptr);
    if (text && &type != &TypeOf<std::string>()) return ReadText(at, storage, *text);
    if (storage.elements) return ReadElements(at, storage, value);
    if (type.Kind() == TypeKind::Record) return ReadRecord(at, type, value);
    if (storage.ref) throw FormatException("A path is expected here.");
    storage.write(at, Core::ConvertScalar(PlainValue(value), type.UnderlyingType() ? *type.UnderlyingType() : type));
}

void FieldReader::ReadText(void* at, const Storage& storage, const std::string& text) {
    const Type& type = *storage.type;
    for (const Enumerator& enumerator : type.Enumerators())
        if (enumerator.name == text) return storage.assign(at, &enumerator.value);
    const auto loader = storage.hold == Hold::ByRef ? _loaders.find(&type) : _loaders.end();
    if (loader != _loaders.end()) return storage.ref->set(at, loader->second(text).Get());
    for (const Conversion& conversion : type.Conversions())
        if (&conversion.From() == &TypeOf<std::string>()) return storage.write(at, conversion.Convert(text));
    if (storage.hold == Hold::Weakly && _handleReference) return _handleReference(at, storage, text);
    throw FormatException("\"" + text + "\" isn't a " + type.FullName() + ".");
}

void FieldReader::ReadElements(void* at, const Storage& storage, const JsonValue& value) {
    const ElementAccess& access = *storage.elements;
    if (!access.first) throw NotSupportedException("Only lists can be read, not " + storage.type->FullName() + ".");
    const JsonArray& items = value.As<JsonArray>();
    storage.resize(at, 0);
    storage.resize(at, items.Count());
    auto* element = static_cast<std::byte*>(access.first(at));
    for (size_t i = 0; i < items.Count(); ++i, element += access.element->size)
        At("[" + std::to_string(i) + "]", [&] { Read(element, *access.element, items[i]); });
}

void FieldReader::ReadRecord(void* at, const Type& type, const JsonValue& value) {
    const JsonArray* list = value.TryAs<JsonArray>();
    if (!list) return Read(Place(type, at), value.As<JsonObject>());
    // A record whose only field is a list is written as that list.
    if (type.Fields().size() == 1 && type.Fields()[0].storage->elements)
        return Read(static_cast<std::byte*>(at) + type.Fields()[0].offset, *type.Fields()[0].storage, value);
    if (list->Count() > type.Fields().size())
        throw FormatException(type.FullName() + " has only " + std::to_string(type.Fields().size()) + " fields.");
    for (size_t i = 0; i < list->Count(); ++i) {
        const Field& field = type.Fields()[i];
        At("." + field.name, [&] { Read(static_cast<std::byte*>(at) + field.offset, *field.storage, (*list)[i]); });
    }
}

} // namespace Qz::Engine
