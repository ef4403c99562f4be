#include "slots/SlotTypes.h"
#include "slots/strategies/BaseTransitionViewStrategy.h"
#include "slots/strategies/BaseViewStrategy.h"
#include "slots/strategies/SceneObjectListStrategy.h"
#include "slots/strategies/StageStackStrategy.h"
#include "slots/strategies/StateEvaluations.h"
#include "slots/strategies/WritableModelStrategies.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterStrategyTypes() {
    Types::Register({&TypeOf<BaseViewStrategy>(), &TypeOf<BaseTransitionViewStrategy>(), &TypeOf<StageStackStrategy>(),
                     &TypeOf<SceneObjectListStrategy>(), &TypeOf<FreeSpinStateEvaluation>(),
                     &TypeOf<AutoSpinStateEvaluation>(), &TypeOf<WritableModelUtilityStrategy>(),
                     &TypeOf<StateAccessStrategy>()});
}

} // namespace ZodaDerira2
