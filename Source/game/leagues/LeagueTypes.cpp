#include "game/MetaTypes.h"

#include "game/clubs/ProtoGuild.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/leagues/LeagueCommands.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterLeagueTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<ProtoGuild>(), &TypeOf<ProtoLeague>(), &TypeOf<ProtoLeagueEvent>(),
                     &TypeOf<ProtoLeagueEventSeason>(), &TypeOf<ProtoLeagueEventMailTemplate>(),
                     &TypeOf<ProtoLeagueEventSeasonMailTemplate>(), &TypeOf<ProtoLeagueEventThresholdLoot>()});
    Types::Register("BrackwenSim", {&TypeOf<LeagueEventMessageContent>(), &TypeOf<LeagueEventSeasonMessageContent>(),
                                    &TypeOf<LeagueEventEndedEvent>(), &TypeOf<LeagueEventRewardsGrantedEvent>(),
                                    &TypeOf<LeagueEventSeasonRewardsGrantedEvent>()});
    SimCommandHandlers::Register({&TypeOf<ClaimLeagueEventScoreThresholdRewardCmd>(),
                                  &TypeOf<ContributeLeagueEventResourceCmd>(), &TypeOf<DEBUG_AddLeagueEventScoreCmd>(),
                                  &TypeOf<DEBUG_SendFakeLeagueEventMessagesCmd>(), &TypeOf<EndLeagueEventCmd>(),
                                  &TypeOf<EndLeagueEventSeasonCmd>(), &TypeOf<FetchLeagueEventScoreboardEntryCmd>(),
                                  &TypeOf<FetchLeagueSeasonScoreboardEntryCmd>(), &TypeOf<GrantLeagueEventRewardsCmd>(),
                                  &TypeOf<GrantLeagueEventSeasonRewardsCmd>(), &TypeOf<RequestLeagueEventBucketCmd>(),
                                  &TypeOf<SeenEndLeagueEventCmd>(), &TypeOf<SeenStartLeagueEventCmd>(),
                                  &TypeOf<UpdateLeagueEventGroupSizeCmd>()});
}

} // namespace Brackwen::Sim
