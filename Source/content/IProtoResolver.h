#pragma once
// A resolver finds content by id. It is one version of the content, or something that knows which version to ask.
//
//     Ref<ProtoQuest> quest = sim->ProtoResolver()->GetByID<ProtoQuest>(questID);      // raises if there is none
//     if (auto misc = resolver->GetOrDefaultByID<ProtoMiscellaneous>(miscID)) …
//     _room = resolver->CreateProtoRef<ProtoZidorRoom>(roomID);                        // to be stored
//
// Only the ids of references are stored. To have those that are read lead to the content of a resolver:
//
//     auto cache = TypeHandler::Cache::Global()->CreateCache();
//     TryRegisterLoad(*cache, resolver);
//     SerializationContext context(cache);
#include "content/ProtoRef.h"
#include "serialization/handlers/TypeHandler.h"

namespace Qz::DeferredSim {

class ProtoNotFoundException : public Exception {
public:
    ProtoNotFoundException(int32_t protoID, const Type& protoType);
    int32_t ProtoID() const noexcept { return _protoID; }

private:
    int32_t _protoID;
};

class IProtoResolver {
public:
    virtual ~IProtoResolver() = default;

    // The entry is never empty: an id that no content has gets one, too, and it leads to what a patch puts there later.
    virtual Ref<ProtoEntry> EntryOf(int32_t protoID) = 0;

    // A resolver without any content finds nothing wrong with an id: GetByID() gives nothing then.
    virtual bool HasContent() const { return true; }

    // The class of the content, which isn't loaded for that; null if there is no such content.
    virtual const Type* GetTypeByID(int32_t protoID) { return EntryOf(protoID)->ProtoType(); }
    // The reference keeps the id also if no content of that class has it. It leads nowhere then.
    template<class T> ProtoRef<T> CreateProtoRef(int32_t protoID) {
        ProtoRef<T> ref(protoID, nullptr);
        ref.Bind(*this, TypeOf<T>());
        return ref;
    }
    // The result is empty if there is no such content, or if it is of another class.
    template<class T> Ref<T> GetOrDefaultByID(int32_t protoID) { return CreateProtoRef<T>(protoID).Proto(); }
    template<class T> Ref<T> GetByID(int32_t protoID) {
        Ref<T> proto = GetOrDefaultByID<T>(protoID);
        if (!proto && HasContent()) throw ProtoNotFoundException(protoID, TypeOf<T>());
        return proto;
    }
};

// The result is false if references can't be stored at all. The cache must be a child of the global one.
bool TryRegisterLoad(Serialization::TypeHandler::Cache& cache, const Ref<IProtoResolver>& resolver);
// The same for a resolver that outlives the cache, which doesn't hold it.
bool TryRegisterLoad(Serialization::TypeHandler::Cache& cache, IProtoResolver& resolver);

// Gives a reference with the same id that leads to the content which the simulation uses now.
template<class Simulation, class T> ProtoRef<T> TryResolve(const Simulation& sim, const ProtoRef<T>& ref) {
    return sim ? sim->ProtoResolver()->template CreateProtoRef<T>(ref.ProtoID())
               : ProtoRef<T>::CreateInvalid(ref.ProtoID());
}

} // namespace Qz::DeferredSim
