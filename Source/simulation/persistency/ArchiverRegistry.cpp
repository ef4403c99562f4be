#include "simulation/persistency/ArchiverRegistry.h"

#include "runtime/text/Format.h"
#include "serialization/versions/TypeRegistry.h"
#include "simulation/DeferredSimTypes.h"
#include "simulation/persistency/DefaultArchiver.h"

namespace Qz::DeferredSim {

// Registers this layer's types, because stored documents refer to them. Only the first registry of the process does so,
// because later registries may be created while other threads read the type table.
ArchiverRegistry::ArchiverRegistry() {
    [[maybe_unused]] static const bool sAreTypesRegistered = (RegisterDeferredSimTypes(), true);
}

void ArchiverRegistry::Add(const Type& type, const Ref<Archiver>& archiver) {
    _archivers.Add(&type, archiver);
    Serialization::TypeRegistry::Announce(archiver->CreateRoot()->GetType()); // lets stored data refer to the type
}

const Archiver& ArchiverRegistry::GetArchiver(const Type& type) const {
    if (const Ref<Archiver>* archiver = _archivers.Find(&type)) return **archiver;
    KeyNotFoundException failure(Format("No archiver is registered for documents of type {0}.", type.FullName()));
    failure.Data()["type"] = type.FullName();
    throw failure;
}

} // namespace Qz::DeferredSim
