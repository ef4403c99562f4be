// Implements the round from the player's arrival to the last ball. All timing follows the room's clock.
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/EventDomains.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "runtime/tasks/Delay.h"

namespace Brackwen::Client {

using Sim::ClientEventDomains::Presentation;

// The maximum and minimum time between checks of the room.
static constexpr TimeSpan cLongestWait = TimeSpan::FromSeconds(1), cShortestWait = TimeSpan::FromMilliseconds(100);

// Starts the round once it has been set up, its start time is known, and the provider has been added to its service.
void ZidorRoomDataProvider::CheckStart() {
    const auto room = _round->Room();
    if (!_awaitsStartTime || !OwningService() || !room || !room->HasRoundStart()) return;
    _awaitsStartTime = false;
    _hasStartedCountdownToGame = false;
    RoundContext::Run(PlayRoom(_round->Sim()));
}

// Keeps checking the connection until the room announces the start time of the round. Without a connection, the
// announcement would never arrive.
Task<> ZidorRoomDataProvider::AwaitStart(Ref<ZidorSim> sim) {
    while (_awaitsStartTime)
        if (!co_await WaitAndCheckConnection(sim, sim->RoomSim()->CommandTime())) co_return;
}

Task<> ZidorRoomDataProvider::PlayRoom(Ref<ZidorSim> sim) {
    if (sim->RoomSim()->GetBallsCalled(sim->RoomSim()->CommandTime()) > 0) { // the player has joined late
        ShowIntroSequence->Set(false); // the intro would cover the cards for the entire round
        StartRound();
    } else if (!co_await CountDown(sim)) {
        co_return;
    }
    if (!co_await CallBalls(sim)) co_return;
    while (!sim->RoomSim()->IsRoundOver())
        if (!co_await WaitAndCheckConnection(sim, sim->RoomSim()->RoundEndTime())) co_return;
    if (!_round->HasEnded()) ZidorRoundEnded(false, "StartRoom() - sim.IsRoundOver() is true");
}

// Waits until `target`, but at most one second, then checks the connection. Returns false if the round is over for the
// player. Afterwards, RoomSim() may return a different object, because each reconnection creates a new copy of the
// room.
Task<bool> ZidorRoomDataProvider::WaitAndCheckConnection(Ref<ZidorSim> sim, SimTime target) {
    const auto isOver = [&] { return RoundOver->Value() || !OwningService() || _round->Sim() != sim; };
    co_await Delay(*_round->Clock, std::clamp(sim->RoomSim()->GetTimeToTarget(target), cShortestWait, cLongestWait));
    if (!isOver()) co_await ZidorGameConnection->CheckConnection();
    if (!isOver()) co_return true;
    if (RoundOver->Value() && _round->HasEnded())
        QzLogger::LogNormal("ZidorRoomDataProvider", "EXITING_ZIDOR_GAME - {0}", _round->EndReason);
    co_return false;
}

Task<bool> ZidorRoomDataProvider::CountDown(Ref<ZidorSim> sim) {
    // A buffer of three seconds is already included in the room's countdown. Any other buffer is added to it.
    const int32_t buffer = _round->ProtoRoom->RoundStartBufferTimeSeconds;
    const int32_t extra = buffer == 3 ? 0 : buffer;
    const int32_t lead = buffer + _round->ProtoRoom->ZidorCallDelayAfterCountdownAnim - extra;

    const auto room = [&]() -> const ZidorRoomSim& { return *sim->RoomSim(); };
    const TimeSpan untilStart = room().GetTimeToTarget(room().RoundStartTime());
    bool hasStarted = false;
    if (untilStart > TimeSpan::Zero) {
        auto seconds = static_cast<int32_t>(untilStart.TotalSeconds());
        const auto startIfDue = [&] {
            if (hasStarted || lead < seconds) return;
            hasStarted = true;
            StartRound();
        };
        SimTime nextTick = room().RoundStartTime() - room().GetFrameTimeSpan(TimeSpan::FromSeconds(seconds));
        const SimTimeSpan oneSecond = room().GetFrameTimeSpan(TimeSpan::FromSeconds(1));
        startIfDue();
        if (room().GetTimeToTarget(nextTick) >= TimeSpan::FromMilliseconds(750)) UpdateCountdown(extra + seconds + 1);
        PublishGlobal(Presentation(), ZidorSetupCardEvent{MyCardCount->Value(), CardsPerPage()});
        while (seconds >= 0 || !hasStarted) {
            if (!co_await WaitAndCheckConnection(sim, nextTick)) co_return false;
            if (room().CommandTime() < nextTick) continue;
            for (; seconds > 0 && room().CommandTime() >= nextTick + oneSecond; nextTick = nextTick + oneSecond)
                --seconds; // skips seconds that have already passed
            startIfDue();
            UpdateCountdown(extra + seconds);
            nextTick = nextTick + oneSecond;
            --seconds;
        }
    }
    ShowWaitingUI->Set(false);
    ShowIntroSequence->Set(false);
    _round->Audio->SetSwitch("ambience_crowd_chatter", "excitement_01");
    if (!hasStarted) StartRound();
    co_return true;
}

void ZidorRoomDataProvider::StartRound() {
    StartCountdownToGame();
    _startGameplayEvent = ZidorRoundStartEvent{MyCardCount->Value(), CardsPerPage()};
    PublishGlobal(Presentation(), *_startGameplayEvent);
    EnableBackButton->Set(true);
    _items->ResetBingoEffects();
}

void ZidorRoomDataProvider::StartCountdownToGame() {
    if (!std::exchange(_hasStartedCountdownToGame, true)) _round->Trigger("zidor_start_countdown_to_game");
}

void ZidorRoomDataProvider::UpdateCountdown(int32_t seconds) {
    enum class OutroIntroResolutionType : int32_t { ADVANCE_TO_END = 2 }; // how to end an intro that is still playing
    if (seconds <= 3) StartCountdownToGame();
    if (ShowIntroSequence->Value()) {
        if (seconds == 7) {
            if (const std::string* cue = _round->VoiceCue("match_start")) _round->Audio->PostEvent(*cue);
        } else if (seconds < 3) {
            _round->Trigger("play_prefab_outro_timeline",
                            ActionParams{std::string("room_intro"), OutroIntroResolutionType::ADVANCE_TO_END});
            if (seconds < 1) ShowIntroSequence->Set(false);
        }
    }
    if (!ShowIntroSequence->Value()) ShowWaitingUI->Set(true);
    RemainingWaitTime->Set(seconds);
    if (seconds >= 1) {
        _round->Trigger("countdown_update_value");
        _round->Audio->PostEvent(_round->ProtoRoom->GameCountdownSound);
    } else if (const auto data = seconds == 0 && _round->IsSingle() ? _round->SingleRoomData() : nullptr) {
        _round->Audio->PostEvent(data->CountdownGoodluckSound);
    }
}

void ZidorRoomDataProvider::PlayIntroTimeline() {
    _round->Trigger("play_prefab_intro_timeline", std::string("room_intro"));
}

// Calls each ball when it is due. After a pause, several balls may be due at the same time.
Task<bool> ZidorRoomDataProvider::CallBalls(Ref<ZidorSim> sim) {
    const int32_t count = sim->RoomSim()->TotalBallCount();
    int32_t called = 0;
    while (!IsRoundOver() && called < count) {
        if (!co_await WaitAndCheckConnection(sim, sim->RoomSim()->GetBallCallTime(called))) co_return false;
        const Ref<ZidorRoomSim> room = sim->RoomSim();
        const int32_t due = room->GetBallsCalled(room->CommandTime());
        while (called < due && !IsRoundOver()) {
            const int32_t number = room->Balls()[static_cast<size_t>(called)];
            const SimTime time = room->GetBallCallTime(called++);
            _balls->OnBallCalled({time, number, called, count - called, room->WasBallPowerball(number)});
        }
    }
    co_return true;
}

} // namespace Brackwen::Client
