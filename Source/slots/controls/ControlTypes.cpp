#include "slots/SlotTypes.h"
#include "slots/controls/AttachToAnchorStrategy.h"
#include "slots/controls/BaseButton.h"
#include "slots/controls/DeviceRotationHelpStrategy.h"
#include "slots/controls/MainViewAdapterStrategy.h"
#include "slots/controls/MessageStrategy.h"
#include "slots/controls/TextStrategy.h"
#include "slots/controls/bets/MessageBarStrategy.h"
#include "slots/controls/bets/StepperStrategy.h"
#include "slots/controls/elements/BaseRoundelStrategy.h"
#include "slots/controls/elements/SidebarCollectionOverrideComponent.h"
#include "slots/controls/elements/SidebarCollectionStrategy.h"
#include "slots/controls/elements/UIElementHideableStrategy.h"
#include "slots/controls/elements/UIElementSliderStrategy.h"
#include "slots/controls/meters/CurrencyMeterController.h"
#include "slots/controls/meters/ProgressBarController.h"
#include "slots/controls/spin/AutoSpins.h"
#include "slots/controls/spin/FreeSpinStates.h"
#include "slots/controls/spin/SpinButtonStrategy.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterControlTypes() {
    Types::Register({
        &TypeOf<BaseButton>(),
        &TypeOf<ScalingButton>(),
        &TypeOf<ScalingToggleObjectButton>(),
        &TypeOf<ButtonFillComponent>(),
        &TypeOf<PopsicleButton>(),
        &TypeOf<BetsicleUIController>(),
        &TypeOf<BetsicleUI>(),
        &TypeOf<HUDItem>(),
        &TypeOf<SidebarCollectionOverrideComponent>(),
        &TypeOf<SpinButton>(),
        &TypeOf<RollUpTextField>(),
        &TypeOf<CurrencyMeterController>(),
        &TypeOf<ProgressBarController>(),
        &TypeOf<HintTextScript>(),
        &TypeOf<CopyTextMesh>(),
        &TypeOf<DecoratorTextCopier>(),
        &TypeOf<AttachToAnchorStrategy>(),
        &TypeOf<AttachToAnchorStrategyList>(),
        &TypeOf<MessageStrategy>(),
        &TypeOf<PlayerInactiveMessageStrategy>(),
        &TypeOf<MainViewAdapterStrategy>(),
        &TypeOf<TextStrategy>(),
        &TypeOf<UIElementBaseButtonStrategy>(),
        &TypeOf<UIElementButtonStrategy>(),
        &TypeOf<UIElementHideableStrategy>(),
        &TypeOf<UIElementSliderStrategy>(),
        &TypeOf<BaseRoundelStrategy>(),
        &TypeOf<DeviceRotationHelpStrategy>(),
        &TypeOf<SidebarCollectionStrategy>(),
        &TypeOf<UIBetsicleAdapterStrategy>(),
        &TypeOf<MessageBarStrategy>(),
        &TypeOf<StepperStrategy>(),
        &TypeOf<BetPerLineStepperStrategy>(),
        &TypeOf<BetMaxButtonStrategy>(),
        &TypeOf<AutoSpinButtonStrategy>(),
        &TypeOf<SpinButtonStrategy>(),
        &TypeOf<SpinButtonState>(),
        &TypeOf<SpinButtonSpinState>(),
        &TypeOf<SpinButtonStopState>(),
        &TypeOf<SpinButtonSkipState>(),
        &TypeOf<SpinButtonVisualSkipState>(),
        &TypeOf<SpinButtonContinueState>(),
        &TypeOf<SpinButtonAutoSpinState>(),
        &TypeOf<SpinButtonBonusSpinState>(),
        &TypeOf<SpinButtonFreeSpinState>(),
        &TypeOf<SpinButtonRespinState>(),
        &TypeOf<SpinButtonFreeSpinSkipState>(),
    });
}

} // namespace ZodaDerira2
