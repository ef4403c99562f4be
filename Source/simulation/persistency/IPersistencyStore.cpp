#include "simulation/persistency/IPersistencyStore.h"

#include "runtime/text/Format.h"
#include "runtime/types/Describe.h"

namespace Qz::DeferredSim {

void Describe(DescriptionOf<PersistenceFlags>& type) {
    type.Flags();
    type.Enumerator("None", PersistenceFlags::None);
    type.Enumerator("SessionData", PersistenceFlags::SessionData);
    type.Enumerator("Unsynchronized", PersistenceFlags::Unsynchronized);
}

PersistenceID IPersistencyStore::UniqueID(const Type& uniqueType) const {
    if (const PersistenceID* id = TryGetUniqueTypePersistenceID(uniqueType)) return *id;
    throw InvalidOperationException(Format("The type '{0}' is not a registered unique type.", uniqueType.FullName()));
}

} // namespace Qz::DeferredSim
