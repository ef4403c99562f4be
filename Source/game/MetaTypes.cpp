#include "game/MetaTypes.h"

#include "game/DCCSyncCmd.h"
#include "game/EnvConfig.h"
#include "game/MetaSimContext.h"
#include "game/MetaSimulation.h"
#include "game/characters/Character.h"
#include "game/characters/ProtoCharacter.h"
#include "game/clubbingo/ClubZidorTypes.h"
#include "game/clubs/ClubTypes.h"
#include "game/commands/ProtoSimCommand.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/countdowns/VariableRateCountdown.h"
#include "game/downloads/DCCTypes.h"
#include "game/downloads/ProtoContentDownload.h"
#include "game/loyalty/Loyalty.h"
#include "game/messages/MOTDManager.h"
#include "game/offers/OfferTypes.h"
#include "game/pass/PassTypes.h"
#include "game/resources/ProtoCheatResource.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/shared/BackendRequests.h"
#include "game/stats/ReportStatCmd.h"
#include "game/store/StoreTypes.h"
#include "game/tags/SerializableRemovalToken.h"
#include "game/telemetry/ProtoTelemetry.h"
#include "game/time/DebugTimeCommands.h"
#include "game/time/SchedulerGameSystem.h"
#include "game/time/SyncServerFirstCmd.h"
#include "game/time/SyncTimeScaleCmd.h"
#include "runtime/types/Types.h"
#include "simulation/DeferredSimTypes.h"

namespace Brackwen::Sim {

void RegisterMetaTypes() {
    DeferredSim::RegisterDeferredSimTypes();
    DCC::Shared::RegisterDCCTypes();
    RegisterAdventureTypes();
    RegisterClubTypes();
    RegisterClubZidorTypes();
    RegisterEventTypes();
    RegisterLeagueTypes();
    RegisterLootTypes();
    RegisterMailTypes();
    RegisterMetaGameTypes();
    RegisterMinigameTypes();
    RegisterOfferTypes();
    RegisterPassTypes();
    RegisterPlayerTypes();
    RegisterPowerupTypes();
    RegisterQuestTypes();
    RegisterRewardTypes();
    RegisterSegmentationTypes();
    RegisterStoreTypes();
    RegisterTutorialTypes();
    RegisterZidorTypes();
    // Classes that content uses.
    Types::Register("BrackwenSim",
                    {&TypeOf<ProtoCharacter>(), &TypeOf<ProtoCheatResource>(), &TypeOf<ProtoAgeVerification>(),
                     &TypeOf<ProtoDefaultDungeonLootSettings>(), &TypeOf<ProtoFusionCostRequirements>(),
                     &TypeOf<ProtoInfusionResources>(), &TypeOf<ProtoRecipeLevelBucket>(),
                     &TypeOf<ProtoContentDownload>(), &TypeOf<ProtoMiscellaneous>(), &TypeOf<Proto::ProtoResource>(),
                     &TypeOf<ProtoSimCommandCollection>(), &TypeOf<ProtoStat>(), &TypeOf<ProtoStatTrackingConfig>(),
                     &TypeOf<ProtoMOTD>(), &TypeOf<ProtoMOTDMessage>(), &TypeOf<ProtoTelemetry>(),
                     &TypeOf<GlobalContexts::Env>(), &TypeOf<MetaSimContext>()});
    // Types that are stored or sent. The types that they reference are registered automatically.
    Types::Register("BrackwenSim",
                    {&TypeOf<MetaSimulation>(), &TypeOf<ScheduledItemCollection>(), &TypeOf<SerializableRemovalToken>(),
                     &TypeOf<SyncServerFirstCmd>(), &TypeOf<SyncTimeScaleCmd>()});
    Types::Register("BrackwenSim", {&TypeOf<BoundsComponent>(), &TypeOf<Character>(), &TypeOf<VariableRateCountdown>(),
                                    &TypeOf<VariableRateCountdownDrivenByProto<>>(), &TypeOf<WorkRateCurve>()});

    Types::Register("BrackwenSim", {&TypeOf<ModifyGroupIdRequest>(), &TypeOf<RequestScoreboardUpdate>(),
                                    &TypeOf<SharedOperationResult>()});

    SimCommandHandlers::Register({&TypeOf<FetchCorvathPlayerStateCmd>(), &TypeOf<GrantScheduledLPCmd>(),
                                  &TypeOf<SeenLPStoreCmd>(), &TypeOf<DCC::Shared::DCCSyncCmd>(),
                                  &TypeOf<DEBUG_FastForwardCmd>(), &TypeOf<DEBUG_SynchronizeTimeScaleCmd>(),
                                  &TypeOf<ReportStatCmd>(), &TypeOf<MOTDMessageSeenCmd>(),
                                  &TypeOf<MOTDSuppressionStatusChangedCmd>(), &TypeOf<MOTDUpdateSuppressionTimeCmd>()});
}

} // namespace Brackwen::Sim
