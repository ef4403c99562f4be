#include "game/downloads/DCCTypes.h"

#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/downloads/ProtoDCCTriggerPoints.h"
#include "game/player/ABMetaData.h"
#include "game/player/PlayerConfigHashes.h"
#include "game/settings/ConnectivityConfiguration.h"
#include "game/settings/ProtoDeepLinkManager.h"
#include "game/settings/ProtoDeviceLevels.h"
#include "game/settings/ProtoNationality.h"
#include "game/settings/ProtoTermsOfService.h"
#include "game/settings/StickersConfiguration.h"
#include "runtime/types/Types.h"

namespace DCC::Shared {

void RegisterDCCTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<DCCUpdateLocalEvent>(), &TypeOf<PlayerConfigHashes>(), &TypeOf<ABGroupProto>(),
                     &TypeOf<ABMetaData>(), &TypeOf<ProtoDCCTriggerPoints>(), &TypeOf<ConnectivityConfiguration>(),
                     &TypeOf<StickersConfiguration>(), &TypeOf<ProtoDeepLinkManager>(), &TypeOf<ProtoDeviceLevels>(),
                     &TypeOf<ProtoNationality>(), &TypeOf<ProtoTermsOfService>()});
}

} // namespace DCC::Shared
