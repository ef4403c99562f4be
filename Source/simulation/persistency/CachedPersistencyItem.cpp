#include "simulation/persistency/CachedPersistencyItem.h"

#include "runtime/text/Format.h"

namespace Qz::DeferredSim {

CacheLoadFailedException::CacheLoadFailedException(const Type& documentType, const PersistenceID& pid)
    : Exception(Format("Failed to load '{0}' of type '{1}'", pid, documentType.Name())), _documentType(&documentType),
      _pid(pid) {}

} // namespace Qz::DeferredSim
