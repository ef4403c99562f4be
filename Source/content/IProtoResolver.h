#pragma once
// Looks up content by id. An IProtoResolver is either one version of the content or an object that selects the version.
//
//     Ref<ProtoQuest> quest = sim->ProtoResolver()->GetByID<ProtoQuest>(questID);      // throws if not found
//     if (auto misc = resolver->GetOrDefaultByID<ProtoMiscellaneous>(miscID)) …
//     _room = resolver->CreateProtoRef<ProtoZidorRoom>(roomID);                        // can be stored
//
// Only the id of a reference is stored. To bind references to a resolver's content when they are deserialized:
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

    // Never returns null. An id without content has an entry too, because a patch may add the content later.
    virtual Ref<ProtoEntry> EntryOf(int32_t protoID) = 0;

    // If false, GetByID() returns null for any id instead of throwing.
    virtual bool HasContent() const { return true; }

    // Returns the class of the content without loading it, or null if there is no such content.
    virtual const Type* GetTypeByID(int32_t protoID) { return EntryOf(protoID)->ProtoType(); }
    // Returns a reference that keeps the id even if no content of class T has it. Its Proto() is null in that case.
    template<class T> ProtoRef<T> CreateProtoRef(int32_t protoID) {
        ProtoRef<T> ref(protoID, nullptr);
        ref.Bind(*this, TypeOf<T>());
        return ref;
    }
    // Returns null if there is no such content or if the content isn't a T.
    template<class T> Ref<T> GetOrDefaultByID(int32_t protoID) { return CreateProtoRef<T>(protoID).Proto(); }
    template<class T> Ref<T> GetByID(int32_t protoID) {
        Ref<T> proto = GetOrDefaultByID<T>(protoID);
        if (!proto && HasContent()) throw ProtoNotFoundException(protoID, TypeOf<T>());
        return proto;
    }
};

// Binds references that are deserialized through `cache` to the resolver's content. Returns false if the cache has no
// handler for ProtoRef. The cache must be a child of the global cache.
bool TryRegisterLoad(Serialization::TypeHandler::Cache& cache, const Ref<IProtoResolver>& resolver);
// Does the same without keeping the resolver alive. The resolver must outlive the cache.
bool TryRegisterLoad(Serialization::TypeHandler::Cache& cache, IProtoResolver& resolver);

// Returns a reference with the same id, bound to the content that the simulation currently uses.
template<class Simulation, class T> ProtoRef<T> TryResolve(const Simulation& sim, const ProtoRef<T>& ref) {
    return sim ? sim->ProtoResolver()->template CreateProtoRef<T>(ref.ProtoID())
               : ProtoRef<T>::CreateInvalid(ref.ProtoID());
}

} // namespace Qz::DeferredSim
