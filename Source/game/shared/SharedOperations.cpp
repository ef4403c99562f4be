#include "game/shared/SharedOperations.h"

#include "serialization/Markup.h"

namespace Brackwen::Sim {

QZ_RECORD(RequestSharedValueOp, SharedOpCommand)
QZ_SERIALIZED_RECORD(SharedOperationResult, FailureCode)

void Describe(DescriptionOf<SharedOperationResult::FailureCodes>& type) {
    type.Inside<SharedOperationResult>();
    type.Enumerator("NeedsSharedValueRefresh", SharedOperationResult::FailureCodes::NeedsSharedValueRefresh);
}

} // namespace Brackwen::Sim
