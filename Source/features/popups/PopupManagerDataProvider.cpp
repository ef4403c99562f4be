#include "features/popups/PopupManagerDataProvider.h"

#include "core/logging/QzLogger.h"
#include "features/events/popup/EventPopupDataProvider.h"
#include "features/popups/PopupMoments.h"
#include "features/rewards/LootContainerDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/LootContainers.h"
#include "game/loot/PrizeBoxes.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/StoreItemPurchasedEvent.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

static constexpr std::string_view cOnActivate = "on_activate"; // the moment when the popup's owner is activated

void PopupManagerDataProvider::Describe(DescriptionOf<PopupManagerDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    using Self = PopupManagerDataProvider;
    type.Injects(&Self::_toasts).InjectsIfThere(&Self::_tutorial, &Self::_pass);
}

void PopupManagerDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto manager = intent.As<PopupManagerIntent>()) _lobby = manager->Lobby;
}

void PopupManagerDataProvider::OnAdd() {
    BrackwenDataProviderBase::OnAdd();
    AddAllActive();
    ListenToActions();
    ListenToEvents();
}

void PopupManagerDataProvider::OnRemove() {
    _subscriber.UnsubscribeAll();
    _actions.UnsubscribeAll();
    _moments.clear();
    BrackwenDataProviderBase::OnRemove();
}

// Adding and removing popups.

// Returns the popups of a live event or an offer.
template<class T> static std::vector<ProtoRef<ProtoPopup>> PopupsOf(const Ref<T>& owner) {
    const auto proto = owner->Proto();
    return proto ? std::vector(proto->Popups.begin(), proto->Popups.end()) : std::vector<ProtoRef<ProtoPopup>>();
}

static std::vector<ProtoRef<ProtoPopup>> PopupsOf(const Ref<ProtoZidorPass>& pass) {
    if (!pass || !pass->ActivePopup) return {};
    return {pass->ActivePopup};
}

static Ref<ProtoPopupManager> SettingsOf(const PopupLobby& lobby) {
    return lobby.Services.Content<ProtoPopupManager>(HardCodedProtoIDs::PopupManager);
}

void PopupManagerDataProvider::AddAllActive() {
    const MetaSimulation& sim = *_lobby->Services.Player;
    for (const auto& [id, event] : sim.EventScheduler()->Events())
        if (event->IsActive()) Add(PopupsOf(event), {.Event = event});
    for (const auto& [id, offer] : sim.TacticalOfferManager()->TrackedOffers()) Add(PopupsOf(offer), {.Offer = offer});
    if (const auto pass = _pass ? _pass->Pass() : nullptr; pass && _pass->IsUnlocked())
        Add(PopupsOf(pass), {.Pass = pass});
    const auto& always = SettingsOf(*_lobby)->ActivePopups;
    Add({always.begin(), always.end()});
}

PopupQueue& PopupManagerDataProvider::QueueOf(const std::string& eventName) {
    using enum PopupQueue::Repeats;
    const auto [moment, isNew] = _moments.try_emplace(
        eventName, SettingsOf(*_lobby)->GetMaxAmountOfPopupsToShow(eventName), eventName == cOnActivate ? No : Yes);
    if (isNew)
        moment->second.Actions.On(_lobby->Services.Actions, eventName, this,
                                  [eventName](PopupManagerDataProvider& self) { self.TryShowPopups(eventName); });
    return moment->second.Queue;
}

void PopupManagerDataProvider::Add(const Protos& popups, const Popup::Owner& owner, bool hasJustBegun) {
    for (const ProtoRef<ProtoPopup>& proto : popups) {
        if (!proto) continue; // a patch has removed the popup
        const auto popup = New<Popup>(_lobby, proto, owner);
        for (const std::string& eventName : proto->EventNames)
            if (hasJustBegun || eventName != cOnActivate) QueueOf(eventName).Add(popup);
    }
    if (hasJustBegun && !popups.empty()) ForgetTask(ShowWhenAllIsClosed(std::string(cOnActivate)));
}

void PopupManagerDataProvider::Remove(const Protos& popups, const Popup::Owner& owner) {
    for (const ProtoRef<ProtoPopup>& proto : popups)
        for (auto& [eventName, moment] : _moments) moment.Queue.Remove(proto, owner);
    std::erase_if(_moments, [](const auto& entry) { return entry.second.Queue.IsEmpty(); });
}

void PopupManagerDataProvider::ListenToEvents() {
    using Self = PopupManagerDataProvider;
    const auto on = [&](const auto& handler) {
        _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, handler});
    };
    on([](Self& self, const TacticalOfferActivatedEvent& event) {
        self.Add(PopupsOf(event.TacticalOffer), {.Offer = event.TacticalOffer}, true);
    });
    on([](Self& self, const TacticalOfferDeactivatedEvent& event) {
        self.Remove(PopupsOf(event.TacticalOffer), {.Offer = event.TacticalOffer});
    });
    on([](Self& self, const ScheduledEventStartedEvent& event) {
        // After a long pause, live events that have already ended are reported as well.
        if (event.Event->EndTime().ToDateTime() <= self._lobby->Services.Time->CoordinatedNow()) return;
        self.Add(PopupsOf(event.Event), {.Event = event.Event}, true);
    });
    on([](Self& self, const ScheduledEventEndedEvent& event) {
        self.Remove(PopupsOf(event.Event), {.Event = event.Event});
    });
    on([](Self& self, const ZidorPassEventActivated& event) {
        const auto pass = event.ProtoZidorPass.Proto();
        self.Add(PopupsOf(pass), {.Pass = pass}, true);
    });
    on([](Self& self, const ZidorPassEventDeactivated& event) { self.Remove(PopupsOf(event.ProtoZidorPass.Proto())); });
    on([](Self& self, const StoreItemPurchasedEvent& bought) {
        if (bought.Item->IsGoldenPass) ForgetTask(self.ShowLastSeason());
    });
    on([](Self& self, const EconEQChangedEvent& event) {
        if (event.CurrentEconEqInfoPopup) self.Add({event.CurrentEconEqInfoPopup}, {}, true);
    });
}

void PopupManagerDataProvider::ListenToActions() {
    using Self = PopupManagerDataProvider;
    const Ref<UIActionRegistry>& actions = _lobby->Services.Actions;
    _actions.On(actions, "popup_done", this, &Self::OnPopupDone);
    _actions.On(actions, "hold_popups", this, [](Self& self, const Ref<Object>& holder) {
        std::erase_if(self._holders, std::not_fn(&WeakRef<Object>::IsAlive));
        self._holders.push_back(holder);
    });
    _actions.On(actions, "cancel_popup_queue", this, &Self::CancelQueue);
    _actions.On(actions, "cancel_all_popup_queues", this, &Self::CancelAllQueues);
    _actions.On(actions, "late_purchase", this, [](Self& self) { ForgetTask(self.ShowWhenAllIsClosed("paid_late")); });
    _actions.On(actions, "event_show_popup", this, [](Self& self, const EventPopupParam& param) {
        const auto popups = PopupsOf(param.ScheduledEvent);
        // The first popup may trigger an action instead of opening a panel, or a patch may have removed the popup.
        if (popups.empty() || !popups.front() || popups.front()->Panel.empty())
            ShowEventPopup(self._lobby->Services, param.ScheduledEvent);
        else
            New<Popup>(self._lobby, popups.front(), Popup::Owner{.Event = param.ScheduledEvent})
                ->Show("event_show_popup");
    });
    _actions.On(actions, "event_show_main_popup", this, [](Self& self, const EventPopupParam& param) {
        ShowEventPopup(self._lobby->Services, param.ScheduledEvent);
    });
    _actions.On(actions, "un_register_econ_eq_infor_popup", this,
                [](Self& self, const ProtoRef<ProtoPopup>& popup) { self.Remove({popup}); });

    // Popups may trigger these actions instead of opening a panel.
    _actions.On(actions, "show_pending_loot_containers", this, &Self::ShowPendingLootContainers);
    _actions.On(actions, "show_prior_game_rewards", this,
                [](Self& self) { ForgetTask(self._lobby->Rewards->Show(self._lobby->IsInRound)); });
    _actions.On(actions, "show_last_season_rewards", this,
                [](Self& self) { ForgetTask(self._lobby->LastSeason->Show(self._lobby->IsInRound)); });
    if (_lobby->Notifications)
        _actions.On(actions, "show_notification_prompt", this,
                    [](Self& self) { self._lobby->Notifications->ShowWaitingPermissionPrompt(); });
    if (_lobby->ChipLinks)
        _actions.On(actions, "show_chip_link", this, [](Self& self) { self._lobby->ChipLinks->Show(); });
}

// Showing popups one after another.

bool PopupManagerDataProvider::HasPopupToShow(const std::string& eventName) const {
    const auto moment = _moments.find(eventName);
    return moment != _moments.end() && moment->second.Queue.HasPopupToShow();
}

bool PopupManagerDataProvider::MustWait(const std::string& eventName) const {
    const bool opensOnlyInStreet = eventName == "session_start" || eventName == "back_in_town";
    return _lobby->IsInRound() || (opensOnlyInStreet && !_lobby->IsInStreet());
}

void PopupManagerDataProvider::Defer(const std::string& eventName) {
    if (!std::ranges::count(_deferredEventNames, eventName)) _deferredEventNames.push_back(eventName);
}

void PopupManagerDataProvider::TryShowPopups(const std::string& eventName) {
    // Popups would interrupt the tutorial. The rewards of an abandoned round are still paid, because a new player needs
    // them to make up for the lost bet.
    if (_tutorial && _tutorial->IsBusy()) return ForgetTask(_lobby->Rewards->ClaimWithoutDialog());
    if (MustWait(eventName)) return Defer(eventName);
    if (eventName == "session_start" && IsHeld()) return ForgetTask(ShowWhenAllIsClosed(eventName));
    if (IsPopupQueueActive() && (_isWaiting || _lobby->Services.Panels().IsPanelActive(_openPanel))) {
        if (!std::ranges::count(_activeEventNames, eventName))
            _activeEventNames.insert(_activeEventNames.begin(), eventName);
        return;
    }
    _activeEventNames.push_back(eventName);
    // Deferred moments are handled first, starting with the oldest.
    const auto deferred = std::exchange(_deferredEventNames, {});
    _activeEventNames.insert(_activeEventNames.end(), deferred.rbegin(), deferred.rend());
    ShowNextPopup();
}

// Waits until all dialogs are closed. In the meantime, the event may have ended, its popup may have been shown, or an
// open store may have delivered the late purchase. The popups of "session_start" can't be checked in advance, because
// this would mark new rooms as seen.
Task<> PopupManagerDataProvider::ShowWhenAllIsClosed(std::string eventName) {
    while (_lobby->Services.Panels().HasAnyActivePanel() || IsHeld()) co_await Yield();
    if (eventName == "session_start" || HasPopupToShow(eventName)) TryShowPopups(eventName);
}

// If the payment for a golden pass arrives after its season has ended, the pass still unlocks the rewards of that
// season.
Task<> PopupManagerDataProvider::ShowLastSeason() {
    co_await _lobby->LastSeason->Check();
    co_await ShowWhenAllIsClosed("paid_late");
}

bool PopupManagerDataProvider::IsHeld() const { return std::ranges::any_of(_holders, &WeakRef<Object>::IsAlive); }

Task<> PopupManagerDataProvider::ResumeWhenReleased() {
    if (std::exchange(_isWaiting, true)) co_return;
    while (IsHeld()) co_await Yield();
    _isWaiting = false;
    if (IsPopupQueueActive()) ShowNextPopup();
}

void PopupManagerDataProvider::ShowNextPopup() {
    if (IsHeld()) return ForgetTask(ResumeWhenReleased());
    while (!_activeEventNames.empty()) {
        const std::string eventName = _activeEventNames.back();
        const auto moment = _moments.find(eventName);
        if (MustWait(eventName)) { // the player has started a round or left the street in the meantime
            Defer(eventName);
        } else if (const Ref<Popup> next = moment != _moments.end() ? moment->second.Queue.GetPopupToShow() : nullptr) {
            _toasts->PauseToasters(RefTo(this));
            return Show(next, eventName);
        }
        _activeEventNames.pop_back();
    }
    _toasts->ResumeToasters(RefTo(this));
    _lobby->Services.Actions->TryTriggerAction("popup_queue_done");
}

void PopupManagerDataProvider::Show(const Ref<Popup>& popup, const std::string& eventName) {
    _lobby->Services.Commands->Dispatch(New<IncrementPopupViewCountCmd>(popup->Proto()));
    const std::string& triggered = popup->Proto()->OnShowEvent;
    if (triggered.empty()) {
        _openPanel = popup->Show(eventName);
        return;
    }
    // If no handler exists for the action, nothing would trigger "popup_done" either.
    if (!_lobby->Services.Actions->TryTriggerAction(triggered, PopupMoment{eventName, popup->Offer()})) ShowNextPopup();
}

void PopupManagerDataProvider::OnPopupDone(const Value& eventName) {
    const std::string done = eventName.Is<std::string>() ? eventName.As<std::string>() : "";
    if (!_activeEventNames.empty() && (done.empty() || done == _activeEventNames.back())) ShowNextPopup();
}

void PopupManagerDataProvider::CancelQueue() {
    if (_activeEventNames.empty())
        return QzLogger::LogError("PopupManager",
                                  "PopupManager _activeEventNames is zero and we're trying to pop something off it.");
    const auto moment = _moments.find(_activeEventNames.back());
    if (moment != _moments.end()) moment->second.Queue.Finish();
    _activeEventNames.pop_back();
}

// Also cancels deferred moments, such as the ones triggered during a round.
void PopupManagerDataProvider::CancelAllQueues() {
    _toasts->ResumeToasters(RefTo(this));
    const auto deferred = std::exchange(_deferredEventNames, {});
    _activeEventNames.insert(_activeEventNames.end(), deferred.begin(), deferred.end());
    while (!_activeEventNames.empty()) CancelQueue();
}

// If a chest contains prize boxes, all chests stay pending until the player has opened the boxes.
void PopupManagerDataProvider::ShowPendingLootContainers() {
    const MetaServices& services = _lobby->Services;
    const auto chests = New<LootContainerIntent>();
    chests->LootContainers = services.Player->PendingLootContainers;
    if (chests->LootContainers.empty()) return OnPopupDone({});
    services.Panels().Open<LootContainerDataProvider>(
        chests, StackInsertPosition::NextInLine, [actions = services.Actions](BrackwenStackedPanel& dialog) {
            dialog.CloseAction = [actions] { actions->TryTriggerAction("popup_done"); };
        });
    const auto hasBox = [](const std::vector<GeneratedLoot>& chest) {
        return std::ranges::any_of(chest, [](const GeneratedLoot& loot) {
            return static_cast<bool>(loot.ProtoAs<Sim::Proto::ProtoPrizeBox>());
        });
    };
    if (std::ranges::none_of(chests->LootContainers, hasBox))
        services.Commands->Dispatch(New<ClearPendingLootContainersCmd>());
}

Task<> WaitForRoundEnd(Ref<Container> services) {
    const auto popups = services->Resolve<IDataProvidingService>()->GetDataProvider<PopupManagerDataProvider>();
    while (popups && popups->Lobby()->IsInRound()) co_await Yield();
}

} // namespace Brackwen::Client
