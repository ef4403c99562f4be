#pragma once
// Loads the bingo room when a round is hosted, lets the player join, then pays out and shows the winnings. The room
// stays loaded for the player's next round in it.
//
//     gameplay->StartListening();                 // handles rounds until StopListening is called
//     gameplay->ShutdownZidorRoom();              // when the player changes to another room
//
// Triggers "leaving_zidor_room" when the player has seen the awards or has left early. If a bet is refunded, even for
// an earlier round, a notice tells the player why.
#include "features/lobby/RoundReport.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "features/room/scene/ZidorRoomPresentation.h"
#include "game/loot/RewardsReport.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenPanelGroup.h"
#include "session/rounds/IZidorGameService.h"

namespace Brackwen::Client {

using Sim::RewardsReport;

class GameplaySubstate final : public Object {
public:
    explicit GameplaySubstate(const Ref<Container>& services);

    void StartListening();
    void StopListening();     // also shuts down the room
    void ShutdownZidorRoom(); // does nothing if no room is loaded
    bool Loaded() const noexcept { return _isLoaded; }

private:
    static constexpr int32_t cRoundEndTimeout = 10; // seconds to wait for a bingo's last effects

    Task<> OpenRoom();
    Task<> LoadRoom();
    Task<> OnRoundEnd(ZidorRoundEndEvent end);
    Task<> EndGame();
    Task<Ref<RewardsReport>> CollectRewards(Ref<Sim::ZidorSim> round, bool hasLeft);
    void ShowAwards(const Sim::ZidorSim& round, const Ref<RewardsReport>& report);
    Task<> ShowMissingResultsNotice();
    void ShowNotice(int32_t title, int32_t message, const Ref<LocalizedString>& button, std::function<void()> then);
    void OnAwardsOver();

    Ref<Sim::ZidorSim> Round() const { return _round->Sim(); }
    void Trigger(const char* action, const Value& param = {}) const {
        _ui->UIActionRegistry->TryTriggerAction(action, param);
    }

    const WeakRef<Container> _services;
    const Handle<UIManager> _ui;
    const Ref<ISimulationProvider<Sim::ZidorSim>> _round;
    const Ref<DeferredClient::ISequencer> _sequencer;
    const Ref<DeferredClient::CommandDispatcher> _commands;
    const Ref<IZidorGameService> _games;
    const Ref<ZidorRoomPresentation> _presentation;
    const Ref<BrackwenPanelGroup> _panels;
    Ref<ZidorRoomDataProvider> _room; // set while a room is loaded
    bool _isLoaded = false;
    std::optional<RoundReport> _report; // set during a round
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
