#include "content/ProtoRef.h"

#include "content/IProtoResolver.h"
#include "runtime/text/Format.h"
#include "runtime/types/AlikeFunctions.h"
#include "serialization/Markup.h"

template struct Qz::Detail::AlikeFunctions<Qz::DeferredSim::AnyProtoRef>;
template struct Qz::Detail::AlikeFunctions<std::vector<Qz::DeferredSim::AnyProtoRef>>;

namespace Qz::DeferredSim {

AnyProtoRef::AnyProtoRef(Object* proto) {
    if (!proto) return;
    _entry = ProtoEntry::Of(*Qz::Detail::PointerAs<ProtoIdentifiable>(proto));
    _protoID = _entry->ProtoID();
}

void AnyProtoRef::Bind(IProtoResolver& resolver, const Type& protoType) {
    _entry = HasValue() ? resolver.EntryOf(_protoID) : nullptr;
    const Type* type = _entry ? _entry->ProtoType() : nullptr;
    if (type && !type->IsA(protoType)) _entry = nullptr;
}

void AnyProtoRef::Describe(TypeDescription& type, const Storage& ref, const Storage& proto) {
    type.Mark(Serialization::SerializedType());
    type.Field("_protoID", &AnyProtoRef::_protoID).Mark(Serialization::SerializedField());
    type.Property("ProtoID", &AnyProtoRef::ProtoID);
    type.Property("HasValue", &AnyProtoRef::HasValue);
    type.Property("Proto", &AnyProtoRef::AnyProto).getter.result = &proto;

    // Conversions between content and references, for this reference's class of content.
    Conversion& wrap = type.Implicit([](const Ref<ProtoIdentifiable>& content) { return AnyProtoRef(content.Get()); });
    wrap.parameters[0].storage = &proto;
    wrap.result = &ref;
    wrap.function.subject = &ref;
    wrap.call = [](const Method::Function& function, void*, Value* content) {
        const AnyProtoRef made(content->As<Ref<Object>>().Get());
        return static_cast<const Storage*>(function.subject)->read(&made);
    };
    Conversion& unwrap = type.Implicit([](const AnyProtoRef& ref) { return RefTo(ref.Find()); });
    unwrap.parameters[0].storage = &ref;
    unwrap.result = &proto;
    unwrap.call = [](const Method::Function&, void*, Value* ref) {
        return Value(RefTo(static_cast<const AnyProtoRef*>(ValueView(*ref).Address())->Find()));
    };
}

std::string AnyProtoRef::ToString(const Type& protoType) const {
    std::string text = Format("ProtoRef<{0}> - ID: {1}, Proto: ", protoType.Name(), _protoID);
    AppendText(text, RefTo(Find()));
    return text;
}

ProtoNotFoundException::ProtoNotFoundException(int32_t protoID, const Type& protoType)
    : Exception(Format("Proto not found for ProtoID '{0}' of expected type '{1}'", protoID, protoType.FullName())),
      _protoID(protoID) {}

static bool RegisterLoad(Serialization::TypeHandler::Cache& cache, IProtoResolver& resolver,
                         const Ref<IProtoResolver>& held) {
    Serialization::TypeHandler* handler = cache.TryGetHandler(TypeOf<ProtoRef<Param<0>>>());
    if (!handler) return false;
    handler->hooks.postDeserialize = [&resolver, held](const Place& place) {
        static_cast<AnyProtoRef*>(place.Address())->Bind(resolver, *place.GetType().GenericArguments()[0]);
    };
    return true;
}
bool TryRegisterLoad(Serialization::TypeHandler::Cache& cache, const Ref<IProtoResolver>& resolver) {
    return RegisterLoad(cache, *resolver, resolver);
}
bool TryRegisterLoad(Serialization::TypeHandler::Cache& cache, IProtoResolver& resolver) {
    return RegisterLoad(cache, resolver, nullptr);
}

} // namespace Qz::DeferredSim
