#include "simulation/persistency/ArchiverRegistry.h"

#include "runtime/text/Format.h"
#include "runtime/types/Types.h"
#include "simulation/DeferredSimTypes.h"
#include "simulation/persistency/DefaultArchiver.h"

namespace Qz::DeferredSim {

// Stored documents name the layer's types, and may be read before anything was written.
ArchiverRegistry::ArchiverRegistry() { RegisterDeferredSimTypes(); }

void ArchiverRegistry::Add(const Type& type, const Ref<Archiver>& archiver) {
    _archivers.Add(&type, archiver);
    Types::Register({&archiver->CreateRoot()->GetType()});
}

const Archiver& ArchiverRegistry::GetArchiver(const Type& type) const {
    if (const Ref<Archiver>* archiver = _archivers.Find(&type)) return **archiver;
    KeyNotFoundException failure(Format("No archiver is registered for documents of type {0}.", type.FullName()));
    failure.Data()["type"] = type.FullName();
    throw failure;
}

} // namespace Qz::DeferredSim
