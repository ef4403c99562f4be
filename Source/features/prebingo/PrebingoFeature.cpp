#include "features/connectivity/ConnectivityPresentationModel.h"
#include "features/prebingo/PreZidorDialog.h"
#include "features/prebingo/PreZidorRoomSelectPanel.h"
#include "features/prebingo/PrebingoDialogs.h"
#include "features/prebingo/ZidorChoices.h"
#include "features/prebingo/rolls/PowerupRollPanel.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature PrebingoFeature() {
    return {.Components = {&TypeOf<PreZidorDialog>(), &TypeOf<PreZidorRoomSelectPanel>(), &TypeOf<PowerupRollPanel>()},
            .Install = [](Container& services) {
                services.AddSingle<PrebingoDialogs, IPrebingoDialogs>();
                services.AddSingle<ZidorChoices, IZidorChoices>();
                services.AddSingle<InternetConnectivityController, IConnectivityController>();
            }};
}

} // namespace Brackwen::Client
