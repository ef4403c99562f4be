#include "features/clubs/GuildMemberPages.h"

#include "core/localization/Translated.h"
#include "engine/text/RichText.h"
#include "features/ModelParam.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/clubs/GuildCommands.h"
#include "game/player/PlayerEvents.h"
#include "screens/frame/TaskExtensions.h"
#include "session/chat/ChatManager.h"
#include "session/chat/ClubNews.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using Member = Guild::Member;
using OptionType = GuildMemberModel::OptionType;

void GuildMemberPage::Describe(DescriptionOf<GuildMemberPage>& type) { type.Base<GuildModelBase>(); }
QZ_SCREEN_DATA(GuildRosterModel, GuildMemberPage, Members)
QZ_SCREEN_DATA(GuildJoinRequestsModel, GuildMemberPage, Requests, ShowPip, PipCount)

// In the texts, {0} is the member's name, {1} the new rank, and {2} the club's name.
struct GuildMemberPage::Decision {
    const char *action, *hint; // failures are logged with the hint
    const char *title, *question, *failure, *success;
    Ref<ISimCommand> (*command)(int64_t member);
    std::optional<Guild::RankAction> rank = {};
    const char* pageAction = "guild_show_roster_page";
};

template<class Command> static Ref<ISimCommand> CommandFor(int64_t member) { return New<Command>(member); }

static const GuildMemberPage::Decision cRosterDecisions[] = {
    {.action = "submit_guild_member_promote_request",
     .hint = "RankChangeRequest",
     .title = Translatable("Promote Member"),
     .question = Translatable("Are you sure you want to promote {0} to {1}?"),
     .failure = Translatable("An error occurred while trying to promote member: {0}"),
     .success = Translatable("{0} has been promoted to {1}."),
     .command = &CommandFor<PromoteGuildMemberCmd>,
     .rank = Guild::RankAction::Promote},
    {.action = "submit_guild_member_demote_request",
     .hint = "RankChangeRequest",
     .title = Translatable("Demote Member"),
     .question = Translatable("Are you sure you want to demote {0} to {1}?"),
     .failure = Translatable("An error occurred while trying to demote member: {0}"),
     .success = Translatable("{0} has been demoted to {1}."),
     .command = &CommandFor<DemoteGuildMemberCmd>,
     .rank = Guild::RankAction::Demote},
    {.action = "submit_guild_member_remove_request",
     .hint = "RemoveGuildMemberCmd",
     .title = Translatable("Remove Member"),
     .question = Translatable("{0}\nAre you sure you want to remove this member from the club?"),
     .failure = Translatable("An error occurred while trying to remove member: {0}"),
     .success = Translatable("{0} is no longer a member of {2}."),
     .command = &CommandFor<RemoveGuildMemberCmd>}};

// Approving a request promotes a waiting player to a member.
static const GuildMemberPage::Decision cRequestDecisions[] = {
    {.action = "submit_guild_approve_join_request",
     .hint = "Approve/DenyRequest",
     .title = Translatable("Approve Member"),
     .question = Translatable("Are you sure you want to approve {0}?"),
     .failure = Translatable("An error occurred while trying to approve member: {0}"),
     .success = Translatable("{0} has been approved for membership."),
     .command = &CommandFor<PromoteGuildMemberCmd>,
     .pageAction = "guild_show_join_requests_page"},
    {.action = "submit_guild_deny_join_request",
     .hint = "Approve/DenyRequest",
     .title = Translatable("Deny Member"),
     .question = Translatable("Are you sure you want to deny {0}?"),
     .failure = Translatable("An error occurred while trying to deny member: {0}"),
     .success = Translatable("{0} has been denied membership."),
     .command = &CommandFor<RemoveGuildMemberCmd>,
     .pageAction = "guild_show_join_requests_page"}};

GuildMemberPage::GuildMemberPage(const ClubSystems& systems)
    : GuildModelBase(systems, HardCodedProtoIDs::Strings::GuildGenericError) {}

void GuildMemberPage::ListenTo(std::span<const Decision> decisions) {
    for (const Decision& decision : decisions)
        _actions.On(_systems.Actions, decision.action, this, [&decision](GuildMemberPage& self, const Value& param) {
            const auto row = ModelParam<GuildMemberModel>(param);
            if (row && self.MayDecide(row->QzID)) ForgetTask(self.Decide(decision, row->QzID));
        });
}

Task<> GuildMemberPage::Decide(const Decision& decision, int64_t id) {
    struct Deciding {
        const Ref<GuildMemberPage> page;
        const int64_t member;
        ~Deciding() { page->_deciding.Remove(member); }
    };
    _deciding.Add(id);
    const Deciding deciding{RefTo(this), id};
    const Member* const found = _systems.Club()->Members().Find(id);
    if (!found) co_return Trigger(decision.pageAction); // the member has left in the meantime
    const Member member = *found;
    const auto rank = decision.rank ? member.NextRank(*decision.rank) : member.Rank;
    const auto say = [&](const char* text) {
        return Translated(text, Engine::RichText::Escape(member.Name), GuildMemberModel::NameOf(rank),
                          _systems.ClubName());
    };
    const std::string title = Translated(decision.title);
    if (!co_await Confirm(title, say(decision.question))) co_return;
    OnConfirmed();
    // Others may have changed the member's rank while the question was open. The command would promote or demote the
    // member from the new rank, so the ranks are compared first.
    const bool isFetched = co_await Send(New<FetchGuildCmd>(), "FetchGuildCmd");
    const Member* const current = _systems.Club()->Members().Find(id);
    if (!isFetched || !current || current->Rank != member.Rank) co_return ListMembers();
    const bool isFull = member.IsPending() && decision.command == &CommandFor<PromoteGuildMemberCmd> &&
                        _systems.Club()->NonPendingMemberCount() >= _systems.Rules->MaxMembers;
    if (isFull || !co_await Send(decision.command(id), decision.hint))
        co_return ShowMessage(title, isFull ? Translated("This club is full.") : say(decision.failure),
                              [self = RefTo(this), &decision] { self->Trigger(decision.pageAction); });
    _changedRoster = _changedRoster || !decision.rank;
    // Officers may remove themselves, too.
    const char* const next = _systems.Club()->HasMember(_systems.PlayerID()) ? decision.pageAction : "guild_leave";
    ShowMessage(title, say(decision.success), [self = RefTo(this), next] {
        self->Trigger(next);
        self->Trigger("update_pips");
    });
    if (rank == Guild::MemberRank::Leader && decision.rank)
        _systems.Chat->SendChatMessage(ChatChannelType::System, Format(cNewLeaderNews, member.Name));
}

void GuildMemberPage::DisableControls(const ArrayModel& rows) {
    for (const Ref<ModelBase>& row : rows) row.As<GuildMemberModel>()->DisableControls();
}

// Until the server responds, the list shows the members known so far, with disabled controls.
Task<> GuildMemberPage::FetchAndList(Ref<ArrayModel> rows) {
    ListMembers();
    DisableControls(*rows);
    if (!co_await Send(New<FetchGuildCmd>(_changedRoster), "FetchGuildCmd")) co_return;
    _changedRoster = false;
    ListMembers();
}

void GuildMemberPage::FillRows(ArrayModel& rows, OptionType rowsFor) const {
    rows.Clear();
    const Member* const player = _systems.Club()->Members().Find(_systems.PlayerID());
    if (!player) return;
    ArrayModel::Elements models;
    for (const auto& [id, member] : _systems.Club()->Members()) {
        if (member.IsPending() != (rowsFor == OptionType::Request)) continue;
        const auto row = New<GuildMemberModel>();
        row->Set(member, player->Rank, rowsFor);
        ForgetTask(row->LoadSocialData(_systems.People, _systems.Resolver));
        models.push_back(row);
    }
    rows.AddRange(models);
}

// The members.

void GuildRosterModel::OnAdd() {
    const auto show = [](GuildRosterModel& self) { ForgetTask(self.FetchAndList(self.Members)); };
    _actions.On(_systems.Actions, "guild_show_roster_page", this, show);
    ListenTo(cRosterDecisions);
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, [show](GuildRosterModel& self, const PlayerNamedEvent&) { show(self); }});
    GuildMemberPage::OnAdd();
}

void GuildRosterModel::OnRemove() {
    _subscriber.UnsubscribeAll();
    GuildMemberPage::OnRemove();
}

void GuildRosterModel::ListMembers() { FillRows(*Members, OptionType::Roster); }

// The players who want to join.

GuildJoinRequestsModel::GuildJoinRequestsModel(const ClubSystems& systems) : GuildMemberPage(systems) { UpdatePips(); }

void GuildJoinRequestsModel::OnAdd() {
    GuildMemberPage::OnAdd();
    _actions.On(_systems.Actions, "guild_show_join_requests_page", this,
                [](GuildJoinRequestsModel& self) { ForgetTask(self.FetchAndList(self.Requests)); });
    _actions.On(_systems.Actions, "update_pips", this, [](GuildJoinRequestsModel& self) { self.UpdatePips(); });
    ListenTo(cRequestDecisions);
    UpdatePips();
}

bool GuildJoinRequestsModel::UpdatePips() {
    const int32_t waiting = _systems.Club()->MemberCount() - _systems.Club()->NonPendingMemberCount();
    PipCount->Set(std::to_string(waiting));
    ShowPip->Set(_systems.Club()->PlayerHasUnaddressedClubManagementItems()); // only for leaders and officers
    return waiting > 0;
}

// Several requests can be decided at the same time, but each request only once, because a second approval would make
// the player an officer.
bool GuildJoinRequestsModel::MayDecide(int64_t member) const {
    const Member* const found = _systems.Club()->Members().Find(member);
    return !_deciding.Contains(member) && (!found || found->IsPending());
}

void GuildJoinRequestsModel::ListMembers() {
    FillRows(*Requests, OptionType::Request);
    UpdatePips();
}

} // namespace Brackwen::Client
