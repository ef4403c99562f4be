#include "BrackwenSim/DCC/DCCTypes.h"

#include "BrackwenSim/DCC/ABMetaData.h"
#include "BrackwenSim/DCC/DCCSyncCmd.h"
#include "BrackwenSim/DCC/PlayerConfigHashes.h"
#include "BrackwenSim/DCC/ProtoDCCTriggerPoints.h"
#include "BrackwenSim/DCC/configuration/ConnectivityConfiguration.h"
#include "BrackwenSim/DCC/configuration/ProtoDeepLinkManager.h"
#include "BrackwenSim/DCC/configuration/ProtoDeviceLevels.h"
#include "BrackwenSim/DCC/configuration/ProtoNationality.h"
#include "BrackwenSim/DCC/configuration/ProtoTermsOfService.h"
#include "BrackwenSim/DCC/configuration/StickersConfiguration.h"
#include "runtime/types/Types.h"

namespace DCC::Shared {

void RegisterDCCTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<DCCSyncCmd>(), &TypeOf<DCCUpdateLocalEvent>(), &TypeOf<PlayerConfigHashes>(),
                     &TypeOf<ABGroupProto>(), &TypeOf<ABMetaData>(), &TypeOf<ProtoDCCTriggerPoints>(),
                     &TypeOf<ConnectivityConfiguration>(), &TypeOf<StickersConfiguration>(),
                     &TypeOf<ProtoDeepLinkManager>(), &TypeOf<ProtoDeviceLevels>(), &TypeOf<ProtoNationality>(),
                     &TypeOf<ProtoTermsOfService>()});
}

} // namespace DCC::Shared
