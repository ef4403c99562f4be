#pragma once
// Opens the popups of each moment one after another. A moment is a named action such as "session_start" or
// "return_from_game". ProtoPopup lists the moments at which a popup can open, and ProtoPopupManager limits the number
// of popups per moment.
//
//     const auto popups = container->Create<PopupManagerDataProvider>();
//     popups->Initialize(New<PopupManagerIntent>(lobby));
//     dataProvidingService->AddDataProvider(popups);
//     actions->TryTriggerAction("session_start");            // triggers "popup_queue_done" after the last popup
//
// A moment that is triggered while a popup is open is handled after the earlier moments. A moment that is triggered
// during a round is handled together with the next moment after the round. The popups of "session_start" and
// "back_in_town" open only in the street of casinos. If a link takes the player elsewhere, the remaining popups wait
// until the player returns. Popups for a new event, a new offer or a late purchase wait until no dialog is open.
//
// No popup opens while the player collects rewards or opens prize boxes, or while a casino's new star is celebrated. To
// hold back popups, trigger "hold_popups" with an object. The next popup then waits until the object is destroyed.
//
// If a popup triggers an action instead of opening a panel, the action's handler must trigger "popup_done" at the end.
#include "core/events/Subscriber.h"
#include "features/pass/ZidorPassManager.h"
#include "features/popups/PopupQueue.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/PanelServices.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

struct PopupManagerIntent final : IntentRecord {
    explicit PopupManagerIntent(Ref<PopupLobby> lobby) : Lobby(std::move(lobby)) {}
    const Ref<PopupLobby> Lobby;
};

class PopupManagerDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<PopupManagerDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PopupManagerIntent
    void OnAdd() override;
    void OnRemove() override;

    const Ref<PopupLobby>& Lobby() const noexcept { return _lobby; }
    bool HasPopupToShow(const std::string& eventName) const;
    bool IsPopupQueueActive() const noexcept { return !_activeEventNames.empty(); }
    bool HasDeferred() const noexcept { return !_deferredEventNames.empty(); } // whether any moments are still waiting
    bool IsHeld() const;

private:
    using Protos = std::vector<ProtoRef<ProtoPopup>>;
    struct Moment {
        Moment(int32_t maxShown, PopupQueue::Repeats repeats) : Queue(maxShown, repeats) {}
        PopupQueue Queue;
        ActionSubscriber Actions; // listens for the moment while the queue has popups
    };

    void AddAllActive();
    void Add(const Protos& popups, const Popup::Owner& owner = {}, bool hasJustBegun = false);
    void Remove(const Protos& popups, const Popup::Owner& owner = {});
    PopupQueue& QueueOf(const std::string& eventName);
    void ListenToActions();
    void ListenToEvents();

    void TryShowPopups(const std::string& eventName);
    Task<> ShowWhenAllIsClosed(std::string eventName);
    Task<> ShowLastSeason();
    bool MustWait(const std::string& eventName) const;
    void Defer(const std::string& eventName);
    Task<> ResumeWhenReleased();
    void ShowNextPopup();
    void Show(const Ref<Popup>& popup, const std::string& eventName);
    void ShowPendingLootContainers();
    void OnPopupDone(const Value& eventName);
    void CancelQueue();
    void CancelAllQueues();

    Ref<PopupLobby> _lobby;
    std::map<std::string, Moment> _moments;
    std::vector<std::string> _deferredEventNames;               // moments that had to wait, starting with the oldest
    std::vector<std::string> _activeEventNames;                 // moments in progress; the last one is handled first
    int32_t _openPanel = BrackwenStackPanelManager::cNotOpened; // panel of the most recent popup
    std::vector<WeakRef<Object>> _holders;                      // no popup opens while any of these objects exists
    bool _isWaiting = false;                                    // ResumeWhenReleased() is waiting for the holders
    Ref<ToasterManager> _toasts;
    Ref<ITutorialState> _tutorial; // may be null
    Ref<ZidorPassManager> _pass;   // may be null
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

// Waits until the player isn't in a round, because a dialog would cover the cards or the awards.
Task<> WaitForRoundEnd(Ref<Container> services);

} // namespace Brackwen::Client
