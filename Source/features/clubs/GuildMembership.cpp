#include "features/clubs/GuildMembership.h"

#include "core/localization/Translated.h"
#include "engine/text/RichText.h"
#include "features/ModelParam.h"
#include "game/HardCodedStrings.h"
#include "game/clubs/GuildCommands.h"
#include "game/clubs/GuildEvents.h"
#include "game/player/Player.h"
#include "runtime/text/Parse.h"
#include "screens/frame/TaskExtensions.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
namespace Strings = HardCodedProtoIDs::Strings;

QZ_SCREEN_DATA(GuildJoinModel, GuildModelBase, GuildInfo, RequestPending)
void GuildLeaveModel::Describe(DescriptionOf<GuildLeaveModel>& type) { type.Base<GuildModelBase>(); }

GuildJoinModel::GuildJoinModel(const ClubSystems& systems)
    : GuildModelBase(systems, Strings::GuildJoinErrorTitle), GuildInfo(New<GuildInfoModel>(systems)) {}

void GuildJoinModel::OnAdd() {
    GuildModelBase::OnAdd();
    _actions.On(_systems.Actions, "guild_show_join_page", this, &GuildJoinModel::Show);
    _actions.On(_systems.Actions, "submit_guild_join_request", this, [](GuildJoinModel& self) {
        if (!self.RequestPending->Value()) ForgetTask(self.Join());
    });
}

void GuildJoinModel::Show(const Value& club) {
    const auto chosen = ModelParam<GuildInfoModel>(club);
    if (!chosen) return;
    GuildInfo->InitFrom(*chosen);
    ForgetTask(GuildInfo->UpdateLeaderInfo());
}

Task<> GuildJoinModel::Join() {
    const struct Pending {
        explicit Pending(const Ref<BoolModel>& flag) : flag(flag) { flag->Set(true); }
        ~Pending() { flag->Set(false); }
        const Ref<BoolModel> flag;
    } pending(RequestPending);
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = GuildInfo->GroupId->Value();
    join->GuildName = GuildInfo->Name->Value();
    join->Privacy = GuildInfo->IsPrivate ? Guild::Privacy::Private : Guild::Privacy::Public;
    join->LevelRequirement = TryParse<int32_t>(GuildInfo->LevelRequirement->Value()).value_or(0);
    // The command would refuse the player, too, but only after the player has left the old club.
    if (_systems.Club()->IsValid() && _systems.Player->Player()->Level() < join->LevelRequirement)
        co_return ShowMessage(_systems.Text(Strings::GuildJoinErrorTitle), Translated("Your level is too low."));
    const auto losesClub = [&] {
        return _systems.Club()->PlayerIsMember() && join->Privacy == Guild::Privacy::Private;
    };
    const bool wasPending = _systems.Club()->HasPendingMember(_systems.PlayerID());
    std::optional<Guild::GuildDescriptor> former; // the club that the player has left
    const auto onLeave = [&former, club = _systems.Club()](const GuildLeaveEvent& event) {
        if (club->HasMember(event.MemberId)) former = event.Descriptor; // otherwise, the club has removed the player
    };
    Subscriber leaving;
    leaving.SubscribeGlobal(_systems.Player->EventDispatcher(), onLeave);
    // Asks again if the new club turns out to be private, because the player would then have to wait without a club.
    for (bool isAsked = false; !isAsked && _systems.Club()->IsValid();) {
        const bool isWarned = losesClub();
        const char* const question = isWarned
                                         ? Translatable("{0} is private and may turn you down, but you'll leave "
                                                        "your current club right away. Would you still like to ask?")
                                         : Translatable("You are a member of or have a join request pending for "
                                                        "another club. Would you like to join {0} instead?");
        if (!co_await Confirm(Translated("Leave Club"),
                              Translated(question, Engine::RichText::Escape(join->GuildName))))
            co_return;
        const std::optional<Guild::Privacy> privacy = co_await CheckIfJoinable(join->GroupId);
        if (!privacy) co_return;
        join->Privacy = *privacy;
        isAsked = isWarned || !losesClub();
        if (isAsked && !co_await LeaveClub()) co_return;
    }
    // Another player may have just taken the last place. The player then returns to the former club.
    if (!co_await Send(join, "JoinGuildRequestCmd") && !(former && co_await ReturnTo(*former, wasPending))) co_return;
    if (!co_await Send(New<FetchGuildCmd>(true), "FetchGuildCmd")) co_return;
    const bool isMember = _systems.Club()->PlayerIsMember();
    const std::string club = _systems.ClubName();
    ShowMessage(isMember ? Translated("Welcome!") : Translated("Request Pending"),
                isMember ? Translated("You are now a member of {0}!", club)
                         : Translated("You have requested to join {0}!", club),
                [self = RefTo(this)] {
                    if (self->_systems.IsOnClubsScreen()) self->Trigger("show_club_zidor");
                    for (const char* action : {"guild_sync_league_events", "guild_show_chat"}) self->Trigger(action);
                });
}

// Fails if the club has become full in the meantime, or has ended because the player was its last member.
Task<bool> GuildJoinModel::ReturnTo(Guild::GuildDescriptor club, bool wasPending) {
    const auto back = New<JoinGuildRequestCmd>();
    back->GroupId = club.GroupId;
    back->GuildName = club.Name;
    back->Privacy = club.Privacy;
    const Task<bool> returned = _systems.Commands->CheckAndDispatchAsync(back);
    co_await returned.End();
    const bool isBack = !returned.Failure() && returned.Result(); // a refusal that nothing reads would be reported
    if (!isBack) ShowFarewell(Engine::RichText::Escape(club.Name), wasPending);
    co_return isBack;
}

// The club may have become full, private or defunct since the player found it. Without this check, a player who leaves
// another club for it might end up without a club.
Task<std::optional<Guild::Privacy>> GuildJoinModel::CheckIfJoinable(std::string club) const {
    const Ref<IMetaServerSession> session = _systems.Sessions->Session();
    const auto found = co_await session->SearchGuilds(GuildSearchType::GroupId, club);
    const int64_t members = found.empty() ? 0 : found.front().MemberCount;
    const bool hasEnded = members < 1, isFull = members >= _systems.Rules->MaxMembers;
    if (hasEnded || isFull) ShowRefusal(hasEnded ? "GroupMissingError" : "GroupFullError");
    co_return hasEnded || isFull ? std::nullopt : std::optional(found.front().Privacy);
}

GuildLeaveModel::GuildLeaveModel(const ClubSystems& systems) : GuildModelBase(systems, Strings::GuildGenericError) {}

void GuildLeaveModel::OnAdd() {
    GuildModelBase::OnAdd();
    _actions.On(_systems.Actions, "guild_show_leave_page", this, [](GuildLeaveModel& self) {
        if (!self.IsSubmitting()) ForgetTask(self.Leave());
    });
}

// The command leaves the club on client and server. If the server refuses, the player is still a member.
Task<> GuildLeaveModel::Leave() {
    const Submission submission(*this);
    const std::string club = _systems.ClubName();
    const bool isPending = _systems.Club()->HasPendingMember(_systems.PlayerID());
    const std::string title = isPending ? Translated("Cancel Request") : Translated("Leave Club");
    if (!co_await Confirm(title, isPending
                                     ? Translated("Are you sure you want to cancel your request to join {0}?", club)
                                     : Translated("Are you sure you want to leave {0}?", club)) ||
        !co_await LeaveClub())
        co_return;
    ShowFarewell(club, isPending);
}

} // namespace Brackwen::Client
