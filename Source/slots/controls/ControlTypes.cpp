#include "slots/SlotTypes.h"
#include "slots/controls/AttachToAnchorStrategy.h"
#include "slots/controls/BaseButton.h"
#include "slots/controls/MessageStrategy.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterControlTypes() {
    Types::Register({
        &TypeOf<BaseButton>(),
        &TypeOf<ScalingToggleObjectButton>(),
        &TypeOf<ButtonFillComponent>(),
        &TypeOf<AttachToAnchorStrategy>(),
        &TypeOf<AttachToAnchorStrategyList>(),
        &TypeOf<MessageStrategy>(),
        &TypeOf<PlayerInactiveMessageStrategy>(),
    });
}

} // namespace ZodaDerira2
