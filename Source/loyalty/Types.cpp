#include "loyalty/Types.h"

#include "loyalty/elements/AccountInput.h"
#include "loyalty/elements/InputFieldValidator.h"
#include "loyalty/elements/PreferredRelativeRectSize.h"
#include "loyalty/elements/StoreButton.h"
#include "loyalty/elements/StoreElement.h"
#include "loyalty/store/DemoTessorin.h"
#include "loyalty/store/ViewManager.h"
#include "loyalty/views/DetailPage.h"
#include "loyalty/views/LanesPage.h"
#include "loyalty/views/NestedScrollView.h"
#include "loyalty/views/PlayerPages.h"
#include "loyalty/views/PurchaseDialogs.h"
#include "loyalty/views/WebLinks.h"

namespace Orvenna {

std::vector<const Type*> StoreComponents() {
    return {&TypeOf<AccountInput>(),
            &TypeOf<StoreButton>(),
            &TypeOf<StoreElement>(),
            &TypeOf<AwardsStoreViewManager>(),
            &TypeOf<DemoTessorin>(),
            &TypeOf<AwardControllerDetail>(),
            &TypeOf<AwardsLaneView>(),
            &TypeOf<AwardSectionScrollView>(),
            &TypeOf<AwardControllerWallet>(),
            &TypeOf<AwardControllerAccountInfo>(),
            &TypeOf<AwardsSettingsView>(),
            &TypeOf<AwardControllerCelebration>(),
            &TypeOf<AwardControllerDialog>(),
            &TypeOf<AwardPurchaseConfirmationControllerDialog>(),
            &TypeOf<AwardAdditonalInfoControllerDialog>(),
            &TypeOf<InlineLinkDetection>(),
            &TypeOf<InputFieldValidator>(),
            &TypeOf<NestedScrollView>(),
            &TypeOf<PreferredRelativeRectSize>()};
}

} // namespace Orvenna
