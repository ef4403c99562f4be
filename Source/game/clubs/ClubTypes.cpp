#include "game/clubs/ClubTypes.h"

#include "game/MetaSimulation.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "game/clubs/GuildCollectableOperations.h"
#include "game/clubs/GuildCommands.h"
#include "game/clubs/GuildEvents.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/player/SocialMediaData.h"
#include "game/shared/SharedValueViewResolver.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterClubTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoGuild>(), &TypeOf<ProtoLeague>(), &TypeOf<ProtoSocialPlayer>(),
                                    &TypeOf<SocialPlayerProfile>()});
    Types::Register("BrackwenSim",
                    {&TypeOf<CreateGuildCollectableRequestOpCmd>(), &TypeOf<FillGuildCollectableRequestOpCmd>(),
                     &TypeOf<ClaimGuildCollectableRequestOpCmd>(), &TypeOf<CancelGuildCollectableRequestOpCmd>()});
    Types::Register("BrackwenSim",
                    {&TypeOf<GuildNameReservedEvent>(), &TypeOf<GuildInitializedEvent>(),
                     &TypeOf<GuildInfoChangedEvent>(), &TypeOf<GuildDisbandedEvent>(), &TypeOf<GuildRefreshTTLEvent>(),
                     &TypeOf<GuildPublishSampleEvent>(), &TypeOf<GuildLeagueChangedEvent>(),
                     &TypeOf<GuildJoinedEvent>(), &TypeOf<GuildLeaveEvent>(), &TypeOf<GuildMemberRemovedEvent>(),
                     &TypeOf<GuildMemberPromotedEvent>(), &TypeOf<GuildMemberDemotedEvent>(),
                     &TypeOf<SyncGuildMemberEvent>(), &TypeOf<GuildCommandErrorEvent>(),
                     &TypeOf<ContributedGuildCollectableRequestEvent>(), &TypeOf<ClaimedGuildCollectableRequestEvent>(),
                     &TypeOf<CapturePlayerSocialMediaDataEvent>()});
    SimCommandHandlers::Register({&TypeOf<ReserveGuildNameCmd>(),
                                  &TypeOf<RenameGuildCmd>(),
                                  &TypeOf<InitializeGuildCmd>(),
                                  &TypeOf<JoinGuildRequestCmd>(),
                                  &TypeOf<LeaveGuildCmd>(),
                                  &TypeOf<DisbandGuildCmd>(),
                                  &TypeOf<PromoteGuildMemberCmd>(),
                                  &TypeOf<DemoteGuildMemberCmd>(),
                                  &TypeOf<RemoveGuildMemberCmd>(),
                                  &TypeOf<SetGuildLeaderCmd>(),
                                  &TypeOf<SetGuildNationalityCmd>(),
                                  &TypeOf<UpdateGuildInfoCmd>(),
                                  &TypeOf<SyncGuildMemberCmd>(),
                                  &TypeOf<RefreshGuildTTLCmd>(),
                                  &TypeOf<FetchGuildCmd>(),
                                  &TypeOf<SendGuildInviteCmd>(),
                                  &TypeOf<RequestCollectableFromGuildCmd>(),
                                  &TypeOf<CancelGuildCollectableRequestCmd>(),
                                  &TypeOf<FillGuildCollectableRequestCmd>(),
                                  &TypeOf<ClaimGuildCollectableRequestCmd>(),
                                  &TypeOf<CapturePlayerSocialMediaDataCmd>()});
}

void RegisterClubViews(SharedValueViewResolver& views, const Ref<IProtoResolver>& content) {
    views.RegisterView<GuildSharedView>(MetaSharedKeys::Guild);
    views.RegisterView<GuildMembershipSharedView>(MetaSharedKeys::GuildMembership);
    using Requests = GuildCollectableRequestsSharedView;
    views.RegisterView<Requests>(
        MetaSharedKeys::GuildCollectableRequests,
        {.CreateFromJson = [content](const JsonValue& json) { return New<Requests>(json, *content); }});
}

void RegisterClubOperations(SharedOperationHandlerRegistry& operations, const IClock& clock) {
    RegisterGuildCollectableOperations(operations, clock);
}

} // namespace Brackwen::Sim
