#include "loyalty/network/Records.h"

#include "core/helpers/ValueConversion.h"
#include "engine/templates/FieldReader.h"
#include "engine/ui/DescribeComponent.h"

namespace Orvenna {

QZ_COMPONENT(ResponseModel, Object, Message, DisplayTitle, DisplayMessage)

namespace {

// Visits all fields of the type and its base types.
void EachField(const Type& type, const auto& visit) {
    if (type.Base()) EachField(*type.Base(), visit);
    for (const Field& field : type.Fields()) visit(field);
}

Ref<Object> Read(const Type& type, const JsonObject& json);

void Read(void* at, const Storage& storage, const JsonValue& json) {
    if (json.IsNull()) return;
    if (storage.ref) return storage.ref->set(at, Read(*storage.type, json.As<JsonObject>()).Get());
    if (!storage.elements) return storage.write(at, ConvertScalar(PlainValue(json), *storage.type));
    const JsonArray& items = json.As<JsonArray>();
    storage.resize(at, items.Count());
    auto* element = static_cast<std::byte*>(storage.elements->first(at));
    for (const JsonValue& item : items) {
        Read(element, *storage.elements->element, item);
        element += storage.elements->element->size;
    }
}

Ref<Object> Read(const Type& type, const JsonObject& json) {
    const Ref<Object> record = type.New().As<Ref<Object>>();
    EachField(type, [&](const Field& field) {
        if (const JsonValue* value = json.Find(field.name))
            Read(const_cast<void*>(field.AddressIn(*record)), *field.storage, *value);
    });
    return record;
}

JsonObject Write(const Object& record) {
    JsonObject json;
    EachField(record.GetType(), [&](const Field& field) {
        const void* at = field.AddressIn(record);
        if (field.storage->ref) {
            if (const Object* part = field.storage->ref->target(at)) json.Set(field.name, Write(*part));
        } else if (&field.GetType() == &TypeOf<std::string>())
            json.Set(field.name, *static_cast<const std::string*>(at));
        else if (&field.GetType() == &TypeOf<bool>())
            json.Set(field.name, *static_cast<const bool*>(at));
        else
            throw NotSupportedException(field.name + " can't be sent.");
    });
    return json;
}

} // namespace

Ref<Object> ReadRecord(const Type& type, std::string_view json) {
    try {
        return Read(type, JsonValue::Parse(json).As<JsonObject>());
    } catch (const Exception&) {
        return nullptr; // the JSON isn't a record of this type
    }
}

std::string WriteRecord(const Object& record) { return JsonValue(Write(record)).ToJson(); }

} // namespace Orvenna
