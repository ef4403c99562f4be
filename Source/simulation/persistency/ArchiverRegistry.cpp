#include "simulation/persistency/ArchiverRegistry.h"

#include "runtime/text/Format.h"
#include "serialization/versions/TypeRegistry.h"
#include "simulation/DeferredSimTypes.h"
#include "simulation/persistency/DefaultArchiver.h"

namespace Qz::DeferredSim {

// Stored documents name this layer's types, so the types must be registered before any document is read. Only the first
// registry of the process does that, because later ones may be created while other threads read the table of types.
ArchiverRegistry::ArchiverRegistry() {
    [[maybe_unused]] static const bool sKnowsTypes = (RegisterDeferredSimTypes(), true);
}

void ArchiverRegistry::Add(const Type& type, const Ref<Archiver>& archiver) {
    _archivers.Add(&type, archiver);
    Serialization::TypeRegistry::Announce(archiver->CreateRoot()->GetType()); // so that stored data can name it
}

const Archiver& ArchiverRegistry::GetArchiver(const Type& type) const {
    if (const Ref<Archiver>* archiver = _archivers.Find(&type)) return **archiver;
    KeyNotFoundException failure(Format("No archiver is registered for documents of type {0}.", type.FullName()));
    failure.Data()["type"] = type.FullName();
    throw failure;
}

} // namespace Qz::DeferredSim
