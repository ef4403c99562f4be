#pragma once
// The context shared by the parts of a round's screen: the models, the services, and the round itself.
// ZidorRoomDataProvider creates it. Each part keeps the context alive, because tasks may outlive the screen.
//
//     class CardPages final : public RoundPart {
//     public:
//         using RoundPart::RoundPart;
//         void Listen() override { _actions.On(_round->Actions, "toggle_swap_zidor_cards", this, &CardPages::TurnPage); }
//
//     private:
//         void TurnPage() { _round->CurrentCardPage->Set(…), _round->Audio->PostEvent("Play_ui_card"); }
//     };
#include "core/config/QzConfig.h"
#include "core/events/Subscriber.h"
#include "engine/device/Preferences.h"
#include "features/room/RoomEvents.h"
#include "features/room/ZidorRoomModels.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/ISequencer.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/root/UIManager.h"
#include "session/SocialPlayerManager.h"
#include "session/diagnostics/ExceptionManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using Sim::ZidorRoomSim;
using Sim::ZidorSim;

class RoundContext final : public Object, public RoundModels {
public:
    explicit RoundContext(const RoundModels& models) : RoundModels(models) {}
    static void Describe(DescriptionOf<RoundContext>& type);

    Ref<ZidorSim> Sim() const { return Rounds->Sim(); } // null while no round is hosted
    Ref<ZidorRoomSim> Room() const;
    // Whether the room hides items under the spaces of its cards.
    bool IsSingle() const { return ProtoRoom->RoomType == ProtoZidorRoom::ERoomType::Single; }
    Ref<ProtoSingleZidorRoomData> SingleRoomData() const { return ProtoRoom->SingleRoomData.Proto(); }
    const std::string* VoiceCue(const std::string& name) const { return ProtoRoom->VOAudioCues.Find(name); }

    // Waits for the connection if necessary, then sends the command. All of the player's commands must be sent through
    // CheckAndDispatchAsync().
    Task<bool> CheckAndDispatchAsync(Ref<ISimCommand> command);
    bool Trigger(const char* action, const Value& param = {}) const { return Actions->TryTriggerAction(action, param); }
    Task<bool> WaitUntil(std::function<bool()> isOver, TimeSpan limit) const;     // returns false on timeout
    static void Run(Task<> work) { DeferredClient::ForgetTask(std::move(work)); } // reports the task's failure

    // Ends the round for the player. Logs an error if the round has already ended.
    Delegate<void(bool userExit, const std::string& reason)> End;
    std::string EndReason; // empty until the round has ended
    bool HasEnded() const noexcept { return !EndReason.empty(); }

    Ref<ProtoMiscellaneous> Misc;
    Ref<ProtoZidorRoom> ProtoRoom;

    Ref<UIActionRegistry> Actions;
    Ref<DeferredClient::CommandDispatcher> Commands;
    Ref<IZidorGameService> Service;
    Ref<ISimulationProvider<ZidorSim>> Rounds;
    Ref<ISimulationProvider<MetaSimulation>> Player;
    Ref<IProtoResolver> Content;
    Ref<DeferredClient::ISequencer> Sequencer;
    Ref<IClock> Clock;
    Ref<Engine::Preferences> Preferences;
    Ref<QzAudioManager> Audio;
    WeakRef<BrackwenStackPanelManager> Panels; // weak, because the manager keeps its panels' data providers alive
    WeakRef<UIManager> UI;                     // UI and all services below may be null
    Ref<IZidorGameConnectivityDialogs> ConnectivityDialogs;
    Ref<SocialPlayerManager> People;
    Ref<IRateUsManager> RateUs;
    Ref<ExceptionManager> Exceptions;
    Ref<Config::QzConfig> Config;
};

// Base class for the parts of a round's screen. Each part has its own state, and handles events and UI actions for as
// long as the screen exists.
class RoundPart : public Object {
public:
    explicit RoundPart(Ref<RoundContext> round) : _round(std::move(round)) {}

    virtual void Listen() {}
    virtual void StopListening() {
        _actions.UnsubscribeAll();
        _subscriber.UnsubscribeAll();
    }

protected:
    const Ref<RoundContext> _round;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
