#include "game/ContentOfState.h"

#include "serialization/tree/ITypeValue.h"

namespace Brackwen::Sim {

using Serialization::ITypeValue;

// Returns an empty string if the member is missing, as in states from older games. This selects the default version.
static std::string ReadText(ITypeValue& sim, std::string_view name) {
    ITypeValue* const member = sim.TryGetMember(name);
    const Value text = member ? member->GetValue() : Value();
    return text.IsEmpty() ? "" : text.As<std::string>();
}

ContentVersion ReadContentVersion(const LazyPersistencyStore& store, const PersistenceID& sim) {
    ContentVersion version;
    store.Inspect(sim, [&](ITypeValue& stored) {
        version = {ReadText(stored, "_staticDataHash"), ReadText(stored, "_dynamicDataHash")};
    });
    return version;
}

void OpenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions, std::string_view state,
               const PersistenceID& sim) {
    store.SetPersistencyData(state, false);
    const ContentVersion version = ReadContentVersion(store, sim);
    versions.Use(version.StaticHash, version.DynamicHash);
}

void ReopenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions, const PersistenceID& sim) {
    OpenState(store, versions, store.RetrievePersistencyData(), sim);
}

} // namespace Brackwen::Sim
