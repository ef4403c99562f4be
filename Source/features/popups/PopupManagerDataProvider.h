#pragma once
// Opens the popups of each moment, one after another. A moment is a named action, such as "session_start" or
// "return_from_game". ProtoPopup names the moments of a popup, and ProtoPopupManager says how many popups open at each.
//
//     const auto popups = container->Create<PopupManagerDataProvider>();
//     popups->Initialize(New<PopupManagerIntent>(lobby));
//     dataProvidingService->AddDataProvider(popups);
//     actions->TryTriggerAction("session_start");            // "popup_queue_done" follows when the last has closed
//
// A moment that comes while a popup is open waits until the earlier moments are done. One that comes during a round
// waits for the next moment after the round. The popups of "session_start" and "back_in_town" only open in the street
// of casinos: if a link leads the player away from it, the remaining ones wait until the player is back. Popups that
// announce a new event or offer, and those for a late purchase, wait until no dialog is open.
//
// No popup opens while the player collects rewards or opens prize boxes: "hold_popups" passes an object, and the next
// popup waits until that object is destroyed.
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
    bool HasDeferred() const noexcept { return !_deferredEventNames.empty(); } // moments that had to wait
    bool IsHeld() const; // while the player collects rewards or opens prize boxes

private:
    using Protos = std::vector<ProtoRef<ProtoPopup>>;
    struct Moment {
        Moment(int32_t maxShown, PopupQueue::Repeats repeats) : Queue(maxShown, repeats) {}
        PopupQueue Queue;
        ActionSubscriber Actions; // listens for the moment while there are popups for it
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
    Task<> GoOnWhenReleased();
    void ShowNextPopup();
    void Show(const Ref<Popup>& popup, const std::string& eventName);
    void ShowPendingLootContainers();
    void OnPopupDone(const Value& eventName);
    void CancelQueue();
    void CancelAllQueues();

    Ref<PopupLobby> _lobby;
    std::map<std::string, Moment> _moments;
    std::vector<std::string> _deferredEventNames;               // moments that had to wait; the oldest first
    std::vector<std::string> _activeEventNames;                 // the last is the one whose popups are shown
    int32_t _openPanel = BrackwenStackPanelManager::cNotOpened; // the panel of the popup that was shown last
    std::vector<WeakRef<Object>> _holders;                      // no popup opens while one of them lives
    bool _isWaiting = false;                                    // until all holders are destroyed
    Ref<ToasterManager> _toasts;
    Ref<ITutorialState> _tutorial; // may be null
    Ref<ZidorPassManager> _pass;   // may be null
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

// Waits while the player is in a round, because a dialog would cover the cards or the awards.
Task<> WaitForRoundEnd(Ref<Container> services);

} // namespace Brackwen::Client
