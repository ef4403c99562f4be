#pragma once
// Takes the player to a casino and its rooms, into a round, and back. Buttons and screens start each step by triggering
// a named action (listed in CasinoVisit.cpp):
//
//     actions->TriggerAction("drevask_strip_select_casino", london);               // from wherever the player is
//     actions->TriggerAction("drevask_strip_select_casino", CameraMoveParam{.Casino = london, .ZidorRoom = room});
//     actions->TriggerAction("start_zidor_game", StartZidorGameParam{…});
//     actions->TriggerAction("leaving_zidor_room");                                // back to card selection
//
// The lobby keeps one CasinoVisit for its entire lifetime.
#include "core/injection/Container.h"
#include "features/lobby/GameplaySubstate.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "features/prebingo/PrebingoServices.h"
#include "screens/frame/ISequencer.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

class CasinoVisit final : public Object {
public:
    CasinoVisit(const Ref<Container>& services, const Ref<PopupManagerDataProvider>& popups);

    void StartListening();
    void StopListening();

    bool IsChoosingCards() const { return _ui->StackPanelManager->IsPanelActive(_cardSelectDialog); }
    bool IsChoosingRoomOrCards() const {
        return IsChoosingCards() || _ui->StackPanelManager->IsPanelActive(_roomSelectDialog);
    }
    // Returns whether the player has opened a casino's dialogs since last viewing the whole map.
    bool HasCasino() const noexcept { return static_cast<bool>(_casino); }
    void ReopenDialogs(); // reopens the last casino's dialogs
    void ForgetCasino() { _casino = nullptr; }
    // Takes the player back to the street and cancels any move to a casino.
    void ReturnToStreet();
    bool IsLeavingStreet() const noexcept { return _departures > 0; } // true during a move to a casino
    // True from matchmaking until the results have been shown.
    bool IsInRound() const noexcept { return _isMatchMaking || _isInRound; }
    // True during a round, and while the player chooses cards for the next round in the same room.
    bool IsInRoom() const noexcept { return IsInRound() || _gameplay->Loaded(); }
    // Opens the popups of a new day or star as soon as the player is in the street.
    void ExpectPopups(bool isInStreet);
    // Takes the player back to where they were before the popups: a casino or the whole map.
    void ReturnFromPopups();

private:
    using Handler = void (CasinoVisit::*)(const Value&);
    struct HandledAction {
        const char* action;
        Handler handler;
        bool opensDialogs = false; // opens lobby dialogs, so the action is ignored during a round
    };
    static const HandledAction cActions[];
    bool Trigger(const char* action, const Value& param = {}) const {
        return _ui->UIActionRegistry->TryTriggerAction(action, param);
    }
    bool IsRoundHosted() const; // also true while waiting for the round's results
    void ShowHud(bool all, bool resources) const;
    Ref<MetaSimulation> Sim() const;
    // Returns the casino, or the new AdventurePoint that replaced it when its live event was repeated.
    Ref<AdventurePoint> LatestVersionOf(const Ref<AdventurePoint>& casino) const;
    Task<> DispatchIfPossible(Ref<ISimCommand> command) const;

    void OnSelectCasino(const Value& place);
    void OnPageChanged(const Value&); // called when the lobby opens a page
    Task<> GoTo(CameraMoveParam place);
    Task<> EnterRoom(Ref<AdventurePoint> casino, Ref<ProtoZidorRoom> room);

    // Dialogs.
    void ShowRoomSelectDialog(Ref<AdventurePoint> casino);
    void ShowCardSelectDialog(Ref<AdventurePoint> casino, const Ref<ProtoZidorRoom>& room,
                              ShowPreZidorPlacement placement);
    void CloseRoomSelectDialog(bool isInstant);
    void CloseCardSelectDialog(bool isInstant);
    Task<> EndWaitForStarEvent();

    void OnEnterRooms(const Value& move);
    void OnLeaveRooms(const Value&) { ForgetCasino(); }
    void OnCloseRoomsQuickly(const Value&) { CloseRoomSelectDialog(true); }
    void OnEnterRoom(const Value& move);
    void OnLeaveRoom(const Value&);
    void OnCloseRoom(const Value&) { CloseCardSelectDialog(false); }
    void OnCloseRoomQuickly(const Value&);

    // Rounds.
    void OnStartGame(const Value& game);
    Task<> StartGame(StartZidorGameParam wanted);
    Task<bool> FindRoom(const StartZidorGameParam& wanted, Ref<ProtoScriptedZidorGame> scripted);
    Ref<StartZidorGameCmd> CreateStartCommand(const StartZidorGameParam& wanted) const;
    Task<> OnRoundStarted(const StartZidorGameParam& started, Ref<ProtoScriptedZidorGame> scripted);
    Task<> OnStartFailed();
    void RememberStickers();
    void OnRewardsReport(const Value& report);
    void OnLeaveRound(const Value& moments);
    bool ShowCompletedEventCollection();
    bool ShowNewStickers();
    void EndRound(const Value& = {});
    Task<> OnEventPageClosed();
    Task<> ReturnToLobby();
    void OnShowBallLoading(const Value& message);
    void OnHideBallLoading(const Value&);

    // The street.
    void OnBackInTown(const Value&);
    Task<> ShowWaitingPopups();

    // Called after the popup for a newly unlocked room, casino or slot machine.
    void OnRoomUnlockDone(const Value& move);
    void OnCasinoUnlockDone(const Value& casino);
    void OnSlotUnlockDone(const Value& opensSlots);

    const WeakRef<Container> _services;
    const Handle<UIManager> _ui;
    const Ref<DeferredClient::ISequencer> _sequencer;
    const Ref<GameplaySubstate> _gameplay;
    const Ref<PopupManagerDataProvider> _popups;
    ActionSubscriber _actions;

    Ref<AdventurePoint> _casino;     // the casino whose dialogs are open, or were open last
    Ref<AdventurePoint> _lastPlayed; // the casino of the last round
    Ref<ProtoZidorRoom> _room;       // the room of the card select dialog, or of the last round
    int32_t _lastMove = 0;           // number of the latest request to go somewhere; earlier requests are dropped
    int32_t _departures = 0;         // number of moves to a casino in progress
    bool _isMatchMaking = false, _isInRound = false;
    bool _hasWaitingPopups = false;  // true while popups wait for the player to be in the street
    bool _isBackFromRound = false;   // true after a round, until a casino's dialog opens again
    Ref<Sim::RewardsReport> _report; // the last round's report, until its stickers are shown
    bool _isOnEventPage = false;     // true while a live event's page is open after the awards
    Dictionary<Ref<ProtoSticker>, int32_t> _stickersBefore;
    int32_t _roomSelectDialog = BrackwenStackPanelManager::cNotOpened,
            _cardSelectDialog = BrackwenStackPanelManager::cNotOpened,
            _ballLoading = BrackwenStackPanelManager::cNotOpened;
};

} // namespace Brackwen::Client
