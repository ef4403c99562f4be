// The part of MailboxDataModel that handles the player's actions on letters.
#include "features/ModelParam.h"
#include "features/leagues/LeagueEndReports.h"
#include "features/mail/MailDataProvider.h"
#include "game/EventDomains.h"
#include "game/leagues/LeagueCommands.h"
#include "game/mail/Mailbox.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

using Sim::ClientEventDomains::Presentation;

void MailboxDataModel::ListenForActions() {
    using Self = MailboxDataModel;
    const auto on = [this](const char* action, auto act) {
        _actions.On(_services.Actions, action, this, [act](Self& self, const Value& param) {
            if (const Letter letter = ModelParam<MailMessageModel>(param)) act(self, letter);
        });
    };
    on("Select", [](Self& self, const Letter& letter) { self.Select(letter); });
    on("Collect", [](Self& self, const Letter& letter) { self.QueueAction(letter, &Self::Collect); });
    on("Remove", [](Self& self, const Letter& letter) { self.QueueAction(letter, &Self::Remove); });
    on("league_event_show_results", [](Self& self, const Letter& letter) {
        if (letter->Message->Content().As<LeagueEventMessageContent>())
            self.QueueAction(letter, &Self::GrantLeagueRewards);
    });
    on("league_event_season_show_results", [](Self& self, const Letter& letter) {
        if (letter->Message->Content().As<LeagueEventSeasonMessageContent>())
            self.QueueAction(letter, &Self::GrantLeagueRewards);
    });
    _subscriber.SubscribeGlobal(Presentation(), [this](const LeagueEventRewardsGrantedEvent& granted) {
        DeferredClient::ForgetTask(ShowLeagueReport(_container.Lock(), granted.Report, granted.Rewards));
    });
    _subscriber.SubscribeGlobal(Presentation(), [this](const LeagueEventSeasonRewardsGrantedEvent& granted) {
        CountUpHUD();
        DeferredClient::ForgetTask(ShowLeagueReport(_container.Lock(), granted.Report, granted.Rewards));
    });
}

void MailboxDataModel::QueueAction(const Letter& letter, LetterAction action) {
    const int32_t id = letter->Message->ID().UniqueID;
    // `_lastActions` is only updated after RunAfter has returned, because the action may run immediately and start
    // other actions that update `_lastActions`, too.
    const Task<> queued = RunAfter(_lastActions[id], letter, action);
    _lastActions[id] = queued;
    DeferredClient::ForgetTask(queued);
}

Task<> MailboxDataModel::RunAfter(Task<> previous, Letter letter, LetterAction action) {
    if (previous) co_await previous.End(); // whether it succeeded or not
    const std::vector<Ref<Message>> kept = _services.Player->Mailbox().Messages();
    if (std::ranges::find(kept, letter->Message) != kept.end()) co_await (this->*action)(letter);
}

void MailboxDataModel::Select(const Letter& letter) {
    if (_isLoadingMail->Value() || _isLoadingDetails->Value()) return;
    const auto details = New<MailDetailsIntent>();
    details->Message = letter->Message;
    _isLoadingDetails->Set(true);
    const auto closed = [isOpen = WeakRef<BoolModel>(_isLoadingDetails)] {
        if (const Ref<BoolModel> flag = isOpen.Lock()) flag->Set(false);
    };
    const int32_t opened = _services.Panels().ActivatePanel(
        letter->Message->Content()->DetailedViewTemplate(), UILayerId::LocalPopupLayer3,
        {{&TypeOf<MailDetailsDataProvider>(), details}}, StackInsertPosition::Active,
        [closed](BrackwenStackedPanel& panel) { panel.CloseAction = closed; });
    if (opened == BrackwenStackPanelManager::cNotOpened) closed();
    if (!letter->Message->HasBeenRead()) QueueAction(letter, &MailboxDataModel::MarkRead);
}

Task<> MailboxDataModel::MarkRead(Letter letter) { return _mailClient->MarkReadAsync(letter->Message); }

// The letter is the only proof that the player is owed the presents, so it is only deleted after they have been
// claimed.
Task<> MailboxDataModel::ClaimAndDelete(Letter letter, bool isCollected) {
    // One command grants all the rewards of a league's report.
    if (letter->IsLeagueResult()) co_return co_await GrantLeagueRewards(letter);
    if (letter->HasUnclaimedLoot()) {
        co_await _mailClient->ClaimAttachmentsAsync(letter->Message);
        if (letter->HasUnclaimedLoot()) co_return;
        _services.Audio->PostConditionalEvent(isCollected, "Play_ui_loot_vomit_level_00");
        letter->ShowLootVomit();
        if (!isCollected) co_await _services.Sequencer->ScaledDelay(250);
        CountUpHUD();
    }
    co_await _mailClient->DeleteAsync(letter->Message);
}

Task<> MailboxDataModel::GrantLeagueRewards(Letter letter) {
    // The last session may have ended after the letter's rewards were paid, but before the letter was deleted.
    if (letter->Message->AttachmentsClaimed()) co_return co_await _mailClient->DeleteAsync(letter->Message);
    const Ref<MessageContent>& content = letter->Message->Content();
    Ref<ISimCommand> grant;
    if (const auto event = content.As<LeagueEventMessageContent>())
        grant = New<GrantLeagueEventRewardsCmd>(event->Report());
    else if (const auto season = content.As<LeagueEventSeasonMessageContent>())
        grant = New<GrantLeagueEventSeasonRewardsCmd>(season->Report());
    if (grant && co_await _services.Commands->CheckAndDispatchAsync(grant, _services.Messages()))
        co_await _mailClient->DeleteAsync(letter->Message);
}

void MailboxDataModel::CountUpHUD() const {
    for (const char* counter : {"increment_HUD_chips", "increment_HUD_diamonds", "increment_HUD_xp"})
        _services.Actions->TryTriggerAction(counter, IncrementHUDParam{1.35f});
    _services.Actions->TryTriggerAction("update_pips"); // a sticker page may be complete now
}

} // namespace Brackwen::Client
