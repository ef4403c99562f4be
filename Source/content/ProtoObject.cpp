#include "content/ProtoObject.h"

#include "content/ProtoDescription.h"
#include "content/ProtoParsingServices.h"
#include "core/helpers/ValueConversion.h"
#include "core/localization/LocalizedString.h"
#include "runtime/text/Format.h"
#include "runtime/time/TimeSpan.h"

#include <algorithm>

namespace Qz::DeferredSim {

AnyProtoDescription::AnyProtoDescription(const TypeDescription& type, const Type& base, Ref<Object> (*make)())
    : TypeDescription(type) {
    _info.base = &base;
    Mark(Serialization::SerializedType());
    if (make) Factory(make);
}

ProtoKey& AnyProtoDescription::Key(std::string fieldName, const Storage& storage, ptrdiff_t offset, std::string key) {
    Qz::Field& field = Field(std::move(fieldName), storage, static_cast<size_t>(offset));
    field.Mark(Serialization::SerializedField()).Mark(ProtoKey{.name = std::move(key)});
    return *static_cast<ProtoKey*>(Place(field.markup.back()).Address());
}

ProtoMarkers& AnyProtoDescription::Markers() {
    std::vector<Value>& markup = _info.markup;
    const auto known = std::ranges::find_if(markup, [](const Value& mark) { return mark.Is<ProtoMarkers>(); });
    Value& markers = known == markup.end() ? markup.emplace_back(ProtoMarkers()) : *known;
    return *static_cast<ProtoMarkers*>(Place(markers).Address());
}

AnyProtoDescription& AnyProtoDescription::CustomCollection(std::string name) {
    Markers().customCollections.push_back(std::move(name));
    return *this;
}
AnyProtoDescription& AnyProtoDescription::Instance(std::string category, std::string name) {
    Markers().instances.push_back({std::move(category), std::move(name)});
    return *this;
}
AnyProtoDescription& AnyProtoDescription::GeneratedFrom(std::string path) {
    Markers().dependencies.push_back(std::move(path));
    return *this;
}
AnyProtoDescription& AnyProtoDescription::Ignored() {
    Markers().isIgnored = true;
    return *this;
}

void DescribeFor(TypeDescription& type, const Type& context, const Type& base, Ref<Object> (*make)()) {
    AnyProtoDescription(type, base, make).Mark(EvaluatedFor{&context});
}

namespace {

// Calls visit(key, storage, address) for every field that is read from JSON, starting with the fields of base classes.
template<class Visit> void VisitKeys(Object& proto, const Type& type, const Visit& visit) {
    if (const Type* base = type.Base()) VisitKeys(proto, *base, visit);
    for (const Field& field : type.Fields())
        if (const auto* key = field.FindMarkup<ProtoKey>())
            visit(*key, *field.storage, const_cast<void*>(field.AddressIn(proto)));
}

// Calls visit(storage, address) for the value or, if the value is a collection, for each element.
template<class Visit> void VisitValues(const Storage& storage, const void* at, const Visit& visit) {
    if (storage.optional) {
        if (const void* content = storage.optional->find(at)) visit(*storage.optional->content, content);
    } else if (storage.elements) {
        struct Walk {
            const ElementAccess& access;
            const Visit& visit;
        } walk{*storage.elements, visit};
        storage.elements->walk(at, &walk, [](void* context, const void* element, const void* value) {
            const Walk& walk = *static_cast<Walk*>(context);
            if (value)
                VisitValues(*walk.access.value, value, walk.visit);
            else
                VisitValues(*walk.access.element, element, walk.visit);
        });
    } else {
        visit(storage, at);
    }
}

const AnyProtoRef* AsProtoRef(const Storage& storage, const void* at) {
    const bool isRef = storage.type->GenericDefinition() == &TypeOf<ProtoRef<Param<0>>>();
    return isRef ? static_cast<const AnyProtoRef*>(at) : nullptr;
}

bool IsMissing(const Storage& storage, const void* at) {
    if (storage.optional) return !storage.optional->find(at);
    if (storage.elements) return storage.elements->count(at) == 0;
    if (storage.ref) {
        const Object* object = storage.ref->target(at);
        const auto* text = dynamic_cast<const Core::LocalizedString*>(object);
        return !object || (text && text->ID() == 0);
    }
    if (const AnyProtoRef* ref = AsProtoRef(storage, at)) return !ref->HasValue();
    return storage.type == &TypeOf<std::string>() && static_cast<const std::string*>(at)->empty();
}

template<class T> std::optional<T> LiteralIn(const Object* object) {
    const auto* expression = dynamic_cast<const Express::AnyCompiledExpression<T>*>(object);
    T value;
    return expression && expression->TryGetLiteralValue(value) ? std::optional(value) : std::nullopt;
}

// Returns nullopt if the value isn't a number, or if it is an expression other than a literal.
std::optional<double> NumberIn(const Storage& storage, const void* at) {
    if (storage.ref) {
        const Object* object = storage.ref->target(at);
        if (const auto span = LiteralIn<TimeSpan>(object)) return span->TotalSeconds();
        return LiteralIn<int32_t>(object);
    }
    const Value value = storage.read(at);
    if (value.Is<TimeSpan>()) return value.As<TimeSpan>().TotalSeconds();
    if (value.IsEmpty() || !Core::IsNumericValue(value)) return {};
    return Core::ConvertTo<double>(value);
}

std::optional<double> NumberOf(Object& proto, std::string_view key) {
    std::optional<double> number;
    VisitKeys(proto, proto.GetType(), [&](const ProtoKey& each, const Storage& storage, void* at) {
        if (each.name == key) number = NumberIn(storage, at);
    });
    return number;
}

void ValidateNumbers(Object& proto, const ProtoKey& key, const Storage& storage, const void* at,
                     IValidationServices& services) {
    if (!key.isPositive && !key.isNotNegative && key.maxKey.empty()) return;
    const std::optional<double> max = NumberOf(proto, key.maxKey);
    VisitValues(storage, at, [&](const Storage& each, const void* place) {
        const std::optional<double> number = NumberIn(each, place);
        if (!number) return;
        if (key.isPositive && *number <= 0)
            services.RecordError(Format("Value for '{0}' must be > 0.", key.name));
        else if (key.isNotNegative && *number < 0)
            services.RecordError(Format("Value for '{0}' must be >= 0.", key.name));
        else if (max && *number > *max)
            services.RecordError(Format("Value for '{0}' must be <= '{1}'.", key.name, key.maxKey));
    });
}

void ReadKeys(Object& proto, const JsonNode& json) {
    VisitKeys(proto, proto.GetType(), [&](const ProtoKey& key, const Storage& storage, void* at) {
        if (json.ContainsChild(key.name)) json.Read(key.name, storage, at);
        if (!key.isTranslated) return;
        VisitValues(storage, at, [](const Storage&, const void* text) {
            Core::LocalizedString::CreateFromRaw(*static_cast<const std::string*>(text));
        });
    });
}

std::vector<Ref<IProtoValidated>> FindValidated(Object& proto) {
    std::vector<Ref<IProtoValidated>> found;
    VisitKeys(proto, proto.GetType(), [&](const ProtoKey& key, const Storage& storage, void* at) {
        if (!key.isValidated) return;
        VisitValues(storage, at, [&](const Storage& each, const void* place) {
            Object* object = each.ref ? each.ref->target(place) : nullptr;
            if (auto validated = RefTo(object).As<IProtoValidated>()) found.push_back(std::move(validated));
        });
    });
    return found;
}

void ValidateKeys(Object& proto, IValidationServices& services) {
    VisitKeys(proto, proto.GetType(), [&](const ProtoKey& key, const Storage& storage, void* at) {
        // A null reference in a required key is an error. If the key has its own error message, only that message is
        // recorded, except for null references in lists.
        const bool mayBeNull = !key.isRequired || (!key.missingError.empty() && !storage.elements);
        if (key.isRequired || key.isResolved)
            VisitValues(storage, at, [&](const Storage& each, const void* place) {
                if (const AnyProtoRef* ref = AsProtoRef(each, place))
                    services.RequireReference(*ref, *each.type->GenericArguments()[0],
                                              mayBeNull ? ResolveParam::AllowNull : ResolveParam::NoNull);
            });
        if (key.isRequired && IsMissing(storage, at))
            services.RecordError(key.missingError.empty() ? "Value for '" + key.name + "' must be defined."
                                                          : key.missingError);
        ValidateNumbers(proto, key, storage, at, services);
    });
}

} // namespace

void ProtoComponent::Describe(DescriptionOf<ProtoComponent>& type) {
    type.Implements<IProtoParsed>().Implements<IProtoValidated>().Mark(Serialization::SerializedType());
}
void ProtoComponent::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) { ReadKeys(*this, json); }
std::vector<Ref<IProtoValidated>> ProtoComponent::ProtosToValidate() { return FindValidated(*this); }
void ProtoComponent::Validate(IValidationServices& services) { ValidateKeys(*this, services); }

void ProtoObject::Describe(DescriptionOf<ProtoObject>& type) {
    type.Base<ProtoIdentifiable>().Implements<IProtoParsed>().Implements<IProtoValidated>();
    type.Mark(Serialization::SerializedType()).Mark(ProtoMarkers{.isIgnored = true});
}
void ProtoObject::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) { ReadKeys(*this, json); }
std::vector<Ref<IProtoValidated>> ProtoObject::ProtosToValidate() { return FindValidated(*this); }
void ProtoObject::Validate(IValidationServices& services) { ValidateKeys(*this, services); }

} // namespace Qz::DeferredSim
