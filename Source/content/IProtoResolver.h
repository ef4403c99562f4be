#pragma once
// A resolver finds content by id. It is one version of the content, or something that knows which version to ask.
//
//     Ref<ProtoQuest> quest = sim->ProtoResolver()->GetByID<ProtoQuest>(questID);      // throws if there is none
//     if (auto misc = resolver->GetOrDefaultByID<ProtoMiscellaneous>(miscID)) …
//     _room = resolver->CreateProtoRef<ProtoZidorRoom>(roomID);                        // to be stored
//
// A stored reference is only an id. To make references lead to a resolver's content again when they are read:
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

    // The entry is never null: an id without content has one, too, to which a patch may add content later.
    virtual Ref<ProtoEntry> EntryOf(int32_t protoID) = 0;

    // If false, GetByID() returns null for any id instead of throwing.
    virtual bool HasContent() const { return true; }

    // Returns the class of the content without loading it, or null if there is no such content.
    virtual const Type* GetTypeByID(int32_t protoID) { return EntryOf(protoID)->ProtoType(); }
    // The reference keeps the id even if no content of that class has it. It leads nowhere then.
    template<class T> ProtoRef<T> CreateProtoRef(int32_t protoID) {
        ProtoRef<T> ref(protoID, nullptr);
        ref.Bind(*this, TypeOf<T>());
        return ref;
    }
    // Returns null if there is no such content, or if it is of another class.
    template<class T> Ref<T> GetOrDefaultByID(int32_t protoID) { return CreateProtoRef<T>(protoID).Proto(); }
    template<class T> Ref<T> GetByID(int32_t protoID) {
        Ref<T> proto = GetOrDefaultByID<T>(protoID);
        if (!proto && HasContent()) throw ProtoNotFoundException(protoID, TypeOf<T>());
        return proto;
    }
};

// Returns false if the cache has no handler for ProtoRef. The cache must be a child of the global one.
bool TryRegisterLoad(Serialization::TypeHandler::Cache& cache, const Ref<IProtoResolver>& resolver);
// The same for a resolver that outlives the cache. The cache doesn't keep it alive.
bool TryRegisterLoad(Serialization::TypeHandler::Cache& cache, IProtoResolver& resolver);

// Returns a reference with the same id to the content that the simulation uses now.
template<class Simulation, class T> ProtoRef<T> TryResolve(const Simulation& sim, const ProtoRef<T>& ref) {
    return sim ? sim->ProtoResolver()->template CreateProtoRef<T>(ref.ProtoID())
               : ProtoRef<T>::CreateInvalid(ref.ProtoID());
}

} // namespace Qz::DeferredSim
