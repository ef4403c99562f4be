#include "session/rounds/ZidorGameService.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "core/random/LCGRandom.h"
#include "engine/device/Files.h"
#include "game/MetaSimulation.h"
#include "game/zidor/meta/StartGame.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"

#include <random>

namespace Brackwen::Client {

using MatchmakingStatus = MultiplayerOptions::MatchmakingStatus;

// While an AsyncTaskLock exists, other calls wait in WaitUntilFree().
class ZidorGameService::AsyncTaskLock {
public:
    explicit AsyncTaskLock(ZidorGameService& service) : _service(WeakTo(&service)) {
        service._asyncTaskInProgress = _ended;
    }
    ~AsyncTaskLock() { // a pending task may keep the lock after the service is destroyed
        if (const Ref<ZidorGameService> service = _service.Lock()) service->_asyncTaskInProgress.reset();
        _ended.SetResult();
    }
    AsyncTaskLock(const AsyncTaskLock&) = delete;

private:
    const WeakRef<ZidorGameService> _service;
    const TaskCompletionSource<> _ended;
};

Task<> ZidorGameService::WaitUntilFree() {
    while (_asyncTaskInProgress) co_await _asyncTaskInProgress->GetTask();
}

// The start of a round.

Task<bool> ZidorGameService::StartGameAsync(Ref<StartZidorGameCmd> start, Ref<ProtoScriptedZidorGame> scriptedGame) {
    co_await WaitUntilFree();
    const AsyncTaskLock lock(*this);
    _room->Reset();
    _isLastBingoCalled = false;
    const bool isLocal = start->Offline || _services.Options.LocalOnly || scriptedGame;
    start->Offline = isLocal || _services.Options.Hardcoded;
    if (!co_await _services.Commands->CheckAndDispatchAsync(start)) co_return false;

    const auto round = _services.Store->Load<ZidorSimDTO>(ZidorSimDTO::PID, PersistentLoadOp::ReadOnly);
    Task<Ref<ZidorSim>> started = isLocal ? StartLocalAsync(round, scriptedGame) : StartOnlineAsync(round);
    const Ref<ZidorSim> sim = co_await started;
    if (!sim) co_return false;
    _services.Batch->SetDisableAutoFlush(true);
    _services.Simulations->HostSimulation(sim);
    PublishGlobal(_services.Room.Presentation, ZidorSimInitialized{});
    co_return true;
}

static std::string NewSessionID() {
    std::random_device random;
    const auto digits = [&](int count) { return Format("{0:x8}", random()).substr(0, static_cast<size_t>(count)); };
    std::string id = digits(8);
    for (const int count : {4, 4, 4}) id += '-' + digits(count);
    return id + '-' + digits(8) + digits(4);
}

Task<Ref<ZidorSim>> ZidorGameService::StartLocalAsync(Ref<ZidorSimDTO> round,
                                                      Ref<ProtoScriptedZidorGame> scriptedGame) {
    const Ref<ZidorSim> sim = _services.Room.Rounds->CreateNew(*round, scriptedGame);
    sim->RoomSim()->SetSessionID(NewSessionID());
    if (!co_await PayAsync(sim)) co_return {};
    co_await Delay(_services.Room.Clock, TimeSpan::FromMilliseconds(500));
    co_return sim;
}

Task<Ref<ZidorSim>> ZidorGameService::StartOnlineAsync(Ref<ZidorSimDTO> round) {
    Ref<MatchmakingStatus> found = _services.Options.Hardcoded;
    const bool knowsRound = !found; // whether the matchmaking has passed the round to the room
    if (!found) found = co_await FindRoomAsync();
    if (found->Status != "COMPLETED") {
        QzLogger::LogError("Zidor", "received matchmaking result of {0}", found->Status);
        co_return {};
    }
    const RoomLink::Seat seat{found->IPAddress, found->Port, found->PlayerSessionID, round->ExternalIDs.QzID};
    const Ref<ZidorSim> sim = co_await _room->ConnectAsync(seat, knowsRound ? nullptr : round, cRoomTimeout);
    const bool isInTime = sim && !sim->RoomSim()->IsRoundOver(); // the phone may have slept until the round was over
    if (isInTime && co_await PayAsync(sim)) co_return sim;
    _room->End();
    _room->Reset();
    co_return {};
}

// Gives up after two minutes, because the player can do nothing else in the meantime, and a failed matchmaking may
// report forever that it is searching.
Task<Ref<MatchmakingStatus>> ZidorGameService::FindRoomAsync() {
    static constexpr std::string_view cWaiting[] = {"PENDING", "QUEUED", "SEARCHING", "PLACING"};
    const TimeSpan latest = _services.Room.Clock.Elapsed() + TimeSpan::FromMinutes(2);
    const auto request = New<Vintrel::Sim::ZidorSim::MatchmakingStatusFetchRequest>();
    LCGRandom random;
    for (;;) {
        const auto status = co_await _services.SharedValues->FetchViewAsync<MatchmakingStatus>(
            request, FetchOption::RetrieveValuesOnly);
        if (!std::ranges::count(cWaiting, status->Status) || _services.Room.Clock.Elapsed() >= latest) co_return status;
        co_await Delay(_services.Room.Clock, TimeSpan::FromMilliseconds(random.Range(500, 999)));
    }
}

Task<bool> ZidorGameService::PayAsync(const Ref<ZidorSim>& round) {
    if (_services.Options.SaveEndMessage)
        RoundResults::SaveRefund(OfflineMessages::Of(_services.DataFolder), *round, *_services.Room.Rounds);
    return _services.Commands->CheckAndDispatchAsync(New<StartGameSessionCmd>(round->RoomSim()->SessionID()));
}

// The end of a round.

Task<> ZidorGameService::EndGameAsync() {
    Ref<Simulation> hosted;
    if (!_services.Simulations->TryGetSim(ZidorSim::SimID, hosted))
        throw InvalidOperationException("No bingo game to end");
    std::exception_ptr failure;
    try {
        if (_services.Options.SaveEndMessage) {
            const auto round = hosted.Cast<ZidorSim>();
            round->SetConnected();
            RoundResults::Save(OfflineMessages::Of(_services.DataFolder), *round, *_services.Room.Rounds);
        }
        _room->End();
        co_await _services.Commands->CheckAndDispatchAsync(New<EndZidorGameCmd>());
    } catch (const Engine::UnwritableFileException&) {
        throw; // the round stays hosted, so that its results aren't lost
    } catch (...) {
        failure = std::current_exception();
    }
    _services.Simulations->RemoveHostedSimulation(hosted);
    _services.Batch->SetDisableAutoFlush(false);
    if (failure) std::rethrow_exception(failure);
}

// During the round.

Task<bool> ZidorGameService::ReconnectAsync(int32_t timeout, bool forceReconnect) {
    co_await WaitUntilFree();
    const AsyncTaskLock lock(*this);
    const bool isConnected = co_await _room->ReconnectAsync(timeout, forceReconnect);
    if (!isConnected && _room->Sim() && (!_search || _search.HasEnded()))
        DeferredClient::ForgetTask(_search = EndIfOver(_room->Sim()));
    co_return isConnected;
}

// Ends the round if its results have arrived, because a room that no longer exists can't report the end itself.
Task<> ZidorGameService::EndIfOver(Ref<ZidorSim> round) {
    const bool isOver =
        co_await RoundResults::HaveArrived(_services.SharedValues, round->QzID(), round->RoomSim()->SessionID());
    if (isOver && _room->Sim() == round && !_room->IsConnected())
        PublishGlobal(_services.Room.Presentation, ZidorSessionEnded{});
}

Task<bool> ZidorGameService::ResyncTimeAsync(int32_t timeout) {
    co_await WaitUntilFree();
    const AsyncTaskLock lock(*this);
    co_return co_await _room->ResyncTimeAsync(timeout);
}

// Does nothing if no round is hosted. The screen of the previous round may still call this function, and mustn't take
// the messages of the next round.
void ZidorGameService::Update(const std::function<void(const LocalPlayerCalledZidorEvent&)>& onBingo) {
    if (Ref<Simulation> hosted; !_services.Simulations->TryGetSim(ZidorSim::SimID, hosted)) return;
    for (const LocalPlayerCalledZidorEvent& bingo : _room->TakeMissedBingos()) onBingo(bingo);
    // The number of the player's bingos on each card. It includes the bingos that this call has reported, because they
    // haven't been applied to the cards yet.
    Dictionary<int32_t, int32_t> bingos;
    while (const Ref<RoomNews> news = _room->Receive()) {
        const auto call = news->Command.As<Vintrel::Sim::ZidorSim::RoomCommands::CallZidor>();
        // The room also forwards bingos that were called too late, after the last valid one.
        const bool isTooLate = _isLastBingoCalled;
        if (news->Command) _isLastBingoCalled = news->Command->RemainingBingos < 1;
        if (const Ref<ZidorSim>& sim = _room->Sim(); call && !isTooLate && sim && call->QzID == sim->QzID()) {
            const int32_t card = call->CardIndex;
            if (card >= 0 && card < sim->ZidorCardCount()) {
                if (!bingos.Contains(card)) bingos.Add(card, sim->GetZidorCard(card)->CalledZidorCount());
                onBingo(sim->WithRoom(LocalPlayerCalledZidorEvent{
                    .Zidor = call->Zidor, .TotalBingosOnCard = ++bingos.At(card), .CardIndex = card}));
            } else {
                _services.Room.Report(std::make_exception_ptr(
                    InvalidOperationException(Format("ZIDOR MULTIPLAYER invalid card index of {0}", card))));
            }
        }
        DeferredClient::ForgetTask(_services.RoundCommands->QueueCommand(news));
    }
}

} // namespace Brackwen::Client
