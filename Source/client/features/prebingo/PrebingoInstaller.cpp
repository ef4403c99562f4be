#include "client/features/prebingo/PrebingoInstaller.h"

#include "client/features/prebingo/PreZidorDialog.h"
#include "client/features/prebingo/PreZidorRoomSelectPanel.h"
#include "client/features/prebingo/PrebingoDialogs.h"
#include "client/features/prebingo/ZidorChoices.h"
#include "client/features/prebingo/rolls/PowerupRollPanel.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

void RegisterPrebingoTypes() {
    Types::Register({&TypeOf<PreZidorDialog>(), &TypeOf<PreZidorRoomSelectPanel>(), &TypeOf<PowerupRollPanel>()});
}

void InstallPrebingo(Container& services) {
    services.AddSingle<PrebingoDialogs, IPrebingoDialogs>();
    services.AddSingle<ZidorChoices, IZidorChoices>();
}

} // namespace Brackwen::Client
