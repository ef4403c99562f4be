#include "game/pass/PassTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/pass/BattlePass.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SharedValueViewResolver.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterPassTypes() {
    Types::Register("BrackwenSim", {&TypeOf<Proto::ProtoZidorPass>(), &TypeOf<ProtoZidorPassReward>()});
    SimCommandHandlers::Register({&TypeOf<ClaimZidorPassMileStoneRewardCmd>(), &TypeOf<ClaimBonusBankRewardCmd>(),
                                  &TypeOf<AwardBattlePassEntryCmd>(), &TypeOf<SetBattlePassIndexCmd>()});
}

void RegisterPassViews(SharedValueViewResolver& views) {
    views.RegisterView<ZidorPassRewardView>(MetaSharedKeys::ClaimZidorPassMileStone);
    views.RegisterView<ZidorPassRewardView>(MetaSharedKeys::ClaimZidorPassBonusBank);
}

} // namespace Brackwen::Sim
