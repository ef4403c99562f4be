#include "features/clubs/GuildModelBase.h"

#include "core/localization/Translated.h"
#include "engine/text/RichText.h"
#include "features/account/NameRules.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubs/GuildCommands.h"
#include "game/player/Player.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/BuiltInLocStrings.h"
#include "session/SocialPlayerManager.h"
#include "session/chat/ChatManager.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using Transition = GenericMessageBoxOption::Transition;

QZ_SCREEN_DATA(GuildPageModel, NamedModelCollection, Visible)
void GuildModelBase::Describe(DescriptionOf<GuildModelBase>& type) { type.Base<NamedModelCollection>(); }

ClubSystems::ClubSystems(Container& services)
    : MetaServices(services), Rules(Content<Sim::Proto::ProtoGuild>(HardCodedProtoIDs::Guilds::Collection)),
      Sessions(services.Resolve<MetaSessionProvider>()), Chat(services.Resolve<ChatManager>()),
      People(services.Resolve<SocialPlayerManager>()), Exceptions(services.Resolve<ExceptionManager>()),
      _data(services.Resolve<IDataProvidingService>()) {}

std::string ClubSystems::ClubName() const { return Engine::RichText::Escape(Club()->Descriptor.Name); }
int64_t ClubSystems::PlayerID() const { return Player->Player()->QzID(); }
bool ClubSystems::IsOnClubsScreen() const {
    const auto isShown = _data.Lock()->TryGetModel<BoolModel>(DataKey{"MetaGameData", "_showGuilds"});
    return isShown && isShown->Value();
}

GuildModelBase::GuildModelBase(const ClubSystems& systems, int32_t errorMessageTitle)
    : _systems(systems), _errorMessageTitle(errorMessageTitle) {}

void GuildModelBase::OnRemove() {
    _actions.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

static GenericMessageBoxOption Button(const Ref<LocalizedString>& text, std::function<void()> onTap, bool isDefault) {
    return {.ButtonText = TextOf(text),
            .ButtonCallback = std::move(onTap),
            .ButtonTransition = Transition::CloseWithoutAction,
            .IsDefaultAction = isDefault};
}

// If the message box is closed in any other way, the waiting coroutine is destroyed without being resumed.
Task<bool> GuildModelBase::Confirm(const std::string& title, const std::string& message) const {
    const TaskCompletionSource<bool> answer;
    _systems.Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, title, message, false, StackInsertPosition::Active,
        {Button(
             BuiltInLocStrings::YES, [answer] { answer.SetResult(true); }, true),
         Button(
             BuiltInLocStrings::CANCEL, [answer] { answer.SetResult(false); }, false)});
    return answer.GetTask();
}

void GuildModelBase::ShowMessage(const std::string& title, const std::string& message,
                                 std::function<void()> onOk) const {
    GenericMessageBoxOption okay = Button(BuiltInLocStrings::OK, std::move(onOk), true);
    okay.IsPressedByBack = true;
    _systems.Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, title, message, false,
                                                StackInsertPosition::NextInLine, {std::move(okay)});
}

Task<bool> GuildModelBase::Send(Ref<ISimCommand> command, std::string hint) const {
    const Task<bool> sent = _systems.Commands->CheckAndDispatchAsync(command, _systems.Messages());
    co_await sent.End();
    if (!sent.HasFailed()) {
        Trigger("update_hud_resources_instant"); // the command may have cost something
        co_return sent.Result();
    }
    if (!ShowRefusal(MessageOf(sent.Failure())))
        _systems.Exceptions->HandleException(sent.Failure(), ExceptionPresentation::ForceReset, {.ContextHint = hint});
    co_return false;
}

// Fetches the club first, because the server refuses the request if the player has already been removed from the club.
// Also claims club bingo rewards, because clubmates may have filled the player's card, and its prize would be lost.
Task<bool> GuildModelBase::LeaveClub() const {
    if (!co_await Send(New<FetchGuildCmd>(), "FetchGuildCmd")) co_return false;
    if (_systems.Club()->PlayerIsMember())
        co_await _systems.Commands->CheckAndDispatchAsync(New<ClubZidorGrantWeeklyRewardsCmd>()).End();
    if (_systems.Club()->IsGroupIdSet()) co_await Send(New<LeaveGuildCmd>(), "LeaveGuildCmd");
    // The command fails if GuildDataProvider has just left the club, because the club no longer lists the player.
    co_return !_systems.Club()->IsGroupIdSet();
}

void GuildModelBase::ShowFarewell(const std::string& club, bool wasPending) {
    ShowMessage(wasPending ? Translated("Cancel Request") : Translated("Leave Club"),
                wasPending ? Translated("You have canceled your request to join {0}.", club)
                           : Translated("You are no longer a member of {0}.", club),
                [self = RefTo(this)] { self->Trigger("guild_leave"); });
}

bool GuildModelBase::ShowRefusal(std::string_view reason) const {
    static constexpr std::pair<std::string_view, int32_t> cReasons[] = {
        {"Taken", Strings::GuildCreationTaken},
        {"Invalid", Strings::GuildCreationInvalid},
        {"Unacceptable", Strings::GuildCreationUnacceptable},
        {"MemberExistsError", Strings::GuildJoinAlreadyMember},
        {"GroupFullError", Strings::GuildJoinFull},
        {"GroupMissingError", Strings::GuildJoinNoLongerExists}};
    const auto known = std::ranges::find(cReasons, reason, &std::pair<std::string_view, int32_t>::first);
    const std::optional<int32_t> message =
        known != std::end(cReasons) ? std::optional(known->second) : NameRules::MessageFor(reason);
    if (!message) return false;
    _systems.Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, _systems.Text(_errorMessageTitle),
                                                _systems.Text(*message), false, StackInsertPosition::Active,
                                                {Button(BuiltInLocStrings::OK, nullptr, true)});
    return true;
}

} // namespace Brackwen::Client
