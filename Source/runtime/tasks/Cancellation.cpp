#include "runtime/tasks/Cancellation.h"

#include "runtime/Exception.h"

namespace Qz {

void CancellationToken::ThrowIfCancellationRequested() const {
    if (IsCancellationRequested()) throw OperationCanceledException();
}

} // namespace Qz
