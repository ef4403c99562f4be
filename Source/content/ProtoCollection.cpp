#include "content/ProtoCollection.h"

#include "content/ProtoMarkers.h"
#include "runtime/collections/HashSet.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

void AnyProtoCollection::Describe(DescriptionOf<AnyProtoCollection>& type) {
    type.Base<ProtoObject>().Mark(Serialization::SerializedType()).Mark(ProtoMarkers{.isIgnored = true});
    type.Field("_protoRefsByID", &AnyProtoCollection::_protoRefsByID).Mark(Serialization::SerializedField());
    type.Property("Count", &AnyProtoCollection::Count);
    type.Property("Keys", &AnyProtoCollection::Keys);
    type.Property("Values", &AnyProtoCollection::AllValues);
    type.Method("ContainsKey", &AnyProtoCollection::ContainsKey, {"protoID"});
}

void AnyProtoCollection::Describe(TypeDescription& type, Ref<Object> (*make)()) {
    type.Base<AnyProtoCollection>().Mark(Serialization::SerializedType());
    type.Factory(make);
}

const Type& AnyProtoCollection::MemberType() const {
    const Type* type = &GetType();
    while (type->GenericDefinition() != &TypeOf<ProtoCollection<Param<0>>>()) type = type->Base();
    return *type->GenericArguments()[0];
}

std::vector<int32_t> AnyProtoCollection::Keys() const {
    std::vector<int32_t> keys;
    for (const auto& [protoID, ref] : _protoRefsByID) keys.push_back(protoID);
    return keys;
}

std::vector<Ref<ProtoIdentifiable>> AnyProtoCollection::AllValues() const {
    std::vector<Ref<ProtoIdentifiable>> values;
    for (const auto& [protoID, ref] : _protoRefsByID) values.push_back(ref.Proto());
    return values;
}

void AnyProtoCollection::Add(const Ref<ProtoIdentifiable>& proto) {
    if (!proto->GetType().IsA(MemberType())) RaiseWrongType(proto->GetType(), MemberType());
    _protoRefsByID.TryAdd(proto->ProtoID(), proto);
}

void AnyProtoCollection::AddRange(const AnyProtoCollection& other) {
    for (const auto& [protoID, ref] : other._protoRefsByID)
        if (const Ref<ProtoIdentifiable> proto = ref.Proto()) Add(proto);
}

AnyProtoCollection::Comparison AnyProtoCollection::Compare(const Protos& other) const {
    HashSet<int32_t> ids; // a null object has the id NULL_ID, so it is never in this collection
    for (const Ref<ProtoIdentifiable>& proto : other) ids.Add(proto ? proto->ProtoID() : AnyProtoRef::NULL_ID);
    int32_t common = 0;
    for (int32_t protoID : ids) common += ContainsKey(protoID);
    return {common == Count(), common == ids.Count(), common > 0};
}

} // namespace Qz::DeferredSim
