#include "game/zidor/room/ZidorRoomSim.h"

#include "core/logging/QzLogger.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorCard.h"
#include "game/zidor/room/bots/BotManager.h"
#include "simulation/random/LCGRandomAdapter.h"
#include "simulation/random/RandomPicks.h"

#include <numeric>

namespace Vintrel::Sim::ZidorSim {

const DeferredSim::SimID ZidorRoomSim::SimID("zidor_room_sim");

void ZidorRoomSim::Describe(DescriptionOf<ZidorRoomSim>& type) {
    using Self = ZidorRoomSim;
    type.Base<FrameBasedSim>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, _proto, _protoScriptedGame, _sessionID, _expectedPlayerCount, _roundStartDelay,
            _roundEndDelay, _roundStartTime, _lastJoinTime, _ballNumbers, _powerballs, _stateData)
    QZ_EACH(QZ_PROPERTY, Proto, RoomType, TotalBingos, CalledZidorCount, RemainingBingos, TotalBallCount,
            RoundStartTime, RoundEndTime, RoundStartDelay, ExpectedPlayerCount, SessionID)
    QZ_EACH(QZ_METHOD, GetBallsCalled, IsRoundOver, GetBallsRemaining, GetBallCallTime, WasBallCalled, WasBallPowerball)
    type.Field("Balls", &Self::_ballNumbers);
    type.Property("ProtoScriptedGame", &Self::ProtoScriptedGame);
}

ZidorRoomSim::ZidorRoomSim(Ref<DirectEventDispatcher> dispatcher, Ref<IProtoResolver> resolver,
                           const Ref<ElapsedTimeSimTimePolicy>& policy)
    : FrameBasedSim(SimID, std::move(dispatcher), std::move(resolver), policy) {}

ZidorRoomSim::ZidorRoomSim(Ref<DirectEventDispatcher> dispatcher, const ProtoRef<ProtoZidorRoom>& proto,
                           Ref<IProtoResolver> resolver, const Ref<ElapsedTimeSimTimePolicy>& policy, int64_t seed,
                           const Ref<ProtoScriptedZidorGame>& scriptedGame)
    : ZidorRoomSim(std::move(dispatcher), std::move(resolver), policy) {
    _proto = proto;
    _protoScriptedGame = scriptedGame;
    if (scriptedGame)
        _ballNumbers = scriptedGame->ZidorBalls;
    else
        Process([&] { DrawBalls(seed); });
}
ZidorRoomSim::~ZidorRoomSim() = default;

// All machines must generate the same balls, so neither the order nor the number of random calls may change.
void ZidorRoomSim::DrawBalls(int64_t seed) {
    SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(seed)));
    _ballNumbers.resize(static_cast<size_t>(_proto->ZidorCard->MaxValue()));
    std::iota(_ballNumbers.begin(), _ballNumbers.end(), 1);
    Shuffle(*Random(), _ballNumbers);
    for (size_t i = 0; i < _ballNumbers.size(); ++i) {
        if (Random()->GenerateCanonical() >= _proto->PowerballChance) continue;
        _powerballs.push_back(_ballNumbers[i]);
        i += POWERBALL_MIN_SPACING;
    }
    std::ranges::sort(_powerballs);
}

Ref<ProtoScriptedZidorGame> ZidorRoomSim::ProtoScriptedGame() const { return _protoScriptedGame.Proto(); }

void ZidorRoomSim::SetSessionID(std::string sessionID) {
    _sessionID = std::move(sessionID);
    _roomData.reset();
}

// Time.

void ZidorRoomSim::SetExpectedPlayerCount(int32_t count) {
    _expectedPlayerCount = count;
    TryScheduleRound(CommandTime());
}

void ZidorRoomSim::TryScheduleRound(SimTime earliest) {
    if (HasRoundStart() || static_cast<int32_t>(_stateData->ActivePlayers.Count()) < _expectedPlayerCount) return;
    // Subtracts the buffer from _roundStartDelay, unless the buffer has its usual length.
    constexpr int32_t cUsualBuffer = 3;
    const int32_t buffer = _proto->RoundStartBufferTimeSeconds;
    const TimeSpan early = TimeSpan::FromSeconds(buffer == cUsualBuffer ? 0 : buffer);
    const SimTime start = _lastJoinTime + GetFrameTimeSpan(_roundStartDelay) - GetFrameTimeSpan(early);
    _roundStartTime = std::max(start, earliest);
}

SimTime ZidorRoomSim::GetBallCallTime(int32_t index) const {
    if (!HasRoundStart()) return SimTime::MaxValue;
    return _roundStartTime + GetFrameTimeSpan(TimeSpan{_proto->BallInterval.ticks * index});
}

SimTime ZidorRoomSim::RoundEndTime() const {
    if (!HasRoundStart()) return SimTime::MaxValue;
    return GetBallCallTime(_proto->ZidorCard->MaxValue()) + GetFrameTimeSpan(_roundEndDelay);
}

bool ZidorRoomSim::IsRoundOver() const {
    const SimTime now = CommandTime();
    return now >= _roundStartTime && (AllBingosAreCalled() || now >= RoundEndTime());
}

int32_t ZidorRoomSim::GetBallsCalled(SimTime time) const {
    if (time < _roundStartTime) return 0;
    const int64_t intervals = GetElapsedTime(time, _roundStartTime).ticks / _proto->BallInterval.ticks;
    return static_cast<int32_t>(std::min<int64_t>(intervals + 1, TotalBallCount()));
}

bool ZidorRoomSim::WasBallCalled(SimTime time, int32_t number) const {
    const auto called = Balls().first(static_cast<size_t>(GetBallsCalled(std::min(time, _lastBingoTime))));
    return std::ranges::find(called, number) != called.end();
}

bool ZidorRoomSim::WasBallPowerball(int32_t number) const { return std::ranges::binary_search(_powerballs, number); }

bool ZidorRoomSim::SetRemainingBingos(const Command& command) {
    if (command.RemainingBingos == RemainingBingos()) return false;
    _stateData->ForcedRemainingBingos = command.RemainingBingos;
    return true;
}

// Commands.

void ZidorRoomSim::AddListener(const Ref<IRoomListener>& listener) { _listeners.push_back(listener); }
void ZidorRoomSim::RemoveListener(const Ref<IRoomListener>& listener) {
    std::erase_if(_listeners, [&](const auto& each) { return !each.IsAlive() || each.Lock() == listener; });
}

void ZidorRoomSim::HandleCommand(Command& command) {
    try {
        QzLogger::LogVerbose("Zidor", "ZidorRoomSim QzID {0} handling command {1}", command.QzID,
                             command.GetType().Name());
        if (!CommandHandlers().Contains(&command.GetType()))
            throw InvalidOperationException(
                Format("ZidorRoomSim.HandleCommand: unrecognized command of type {0}", command.GetType().FullName()));
        const std::lock_guard lock(_mutex);
        if (InitiateCommands) command.HandledTime = CommandTime();
        UpdateTo(command.HandledTime);
        RunHandler(command);
        if (InitiateCommands) command.RemainingBingos = RemainingBingos();
        Broadcast(command);
    } catch (...) {
        QzLogger::LogError("ZidorRoomSim", "HandleCommand EXCEPTION {0}", std::current_exception());
    }
}

// A failed command isn't rolled back. It is still broadcast, because it fails equally in all copies of the room.
void ZidorRoomSim::RunHandler(Command& command) {
    try {
        Process([&] { CommandHandlers().At (&command.GetType())(*this, command); });
    } catch (...) {
        QzLogger::LogError("Zidor", "ZidorRoomSim HandleCommand QzID {0} exception {1}", command.QzID,
                           std::current_exception());
    }
}

void ZidorRoomSim::Broadcast(Command& command) {
    QzLogger::LogVerbose("Zidor", "Broadcasting command {0}", command.GetType().Name());
    // A copy, because listeners may be added or removed during the loop.
    const std::vector<WeakRef<IRoomListener>> listeners = _listeners;
    for (const WeakRef<IRoomListener>& each : listeners)
        if (const Ref<IRoomListener> listener = each.Lock()) listener->HandleBroadcast(command);
}

const RoomCommands::Handlers<ZidorRoomSim>& ZidorRoomSim::CommandHandlers() {
    using RoomCommands::On;
    static const RoomCommands::Handlers<ZidorRoomSim> sHandlers{
        On(&ZidorRoomSim::HandleJoin), On(&ZidorRoomSim::HandleLeave), On(&ZidorRoomSim::HandleCallZidor),
        On(&ZidorRoomSim::HandleCallJackpot), On(&ZidorRoomSim::HandleRefresh)};
    return sHandlers;
}

int32_t ZidorRoomSim::RemainingBingosFor(const Command& command) const {
    return InitiateCommands ? RemainingBingos() : command.RemainingBingos;
}

void ZidorRoomSim::HandleJoin(RoomCommands::Join& join) {
    StateData& state = *_stateData;
    if (state.ActivePlayers.Contains(join.QzID)) {
        PlayerInfo& known = state.Players.At(join.QzID);
        known.Name = join.PlayerName;
        if (known.CardCount == join.CardCount) return;
        state.CardCount -= known.CardCount;
    }
    state.Players[join.QzID] = {join.PlayerName, join.QzID, join.CardCount};
    state.ActivePlayers.Add(join.QzID);
    state.CardCount += join.CardCount;
    join.Event = UpdatePlayers(join);
    _lastJoinTime = std::max(_lastJoinTime, join.CommandTime);
    TryScheduleRound(SimTime::MinFrameTime);
}

void ZidorRoomSim::HandleLeave(RoomCommands::Leave& leave) {
    StateData& state = *_stateData;
    if (!state.ActivePlayers.Remove(leave.QzID)) return;
    const int32_t cardCount = state.Players.At(leave.QzID).CardCount;
    const PlayerState* player = _playerStates.Find(leave.QzID);
    const bool hasFinished =
        RoomType() == ProtoZidorRoom::ERoomType::Single && player && player->IsAllCardCalled(cardCount);
    if (!hasFinished) state.CardCount -= cardCount;
    leave.Event = UpdatePlayers(leave);
}

// Until the round begins, recalculates its number of bingos from the number of cards in the room.
PlayersUpdatedEvent ZidorRoomSim::UpdatePlayers(const Command& command) {
    StateData& state = *_stateData;
    if (command.HandledTime < _roundStartTime)
        state.TotalBingos = _protoScriptedGame ? _protoScriptedGame->TotalBingos
                                               : (state.CardCount * _proto->TotalZidorPercent).ToInt();
    PlayersUpdatedEvent players = GetPlayerCounts();
    players.RemainingBingos = RemainingBingosFor(command);
    return players;
}

PlayersUpdatedEvent ZidorRoomSim::GetPlayerCounts() const {
    return {static_cast<int32_t>(_stateData->ActivePlayers.Count()), _stateData->CardCount, RemainingBingos(),
            TotalBingos()};
}

void ZidorRoomSim::HandleCallZidor(RoomCommands::CallZidor& call) {
    const PlayerInfo* player = _stateData->Players.Find(call.QzID);
    if (!player) throw InvalidOperationException(Format("unknown qzid {0} attempted to call bingo", call.QzID));
    if (AllBingosAreCalled()) return;
    QzLogger::LogNormal("CallZidor", "HandleCommand QzID {0} CardIndex {1}", call.QzID, call.CardIndex);
    _stateData->CalledBingos.push_back({call.QzID, call.CardIndex});
    _roomData.reset();
    const int32_t rank = CalledZidorCount(), remaining = RemainingBingosFor(call);
    call.Event = {call.QzID, player->Name, call.Zidor, call.CardIndex, rank, remaining, TotalBingos()};
    if (InitiateCommands) _playerStates[call.QzID].UpdateForZidor(*this, call.CardIndex, rank);
    if (remaining >= 1) return;
    _lastBingoTime = call.HandledTime;
    DisableBots();
}

void ZidorRoomSim::HandleCallJackpot(RoomCommands::CallJackpot& call) {
    const PlayerInfo* player = _stateData->Players.Find(call.QzID);
    if (!player) throw InvalidOperationException(Format("unknown qzid {0} attempted to call Jackpot", call.QzID));
    if (!AllBingosAreCalled()) call.Event = {*player, call.Zidor, call.CardIndex, 0};
}

void ZidorRoomSim::HandleRefresh(RoomCommands::Refresh& refresh) {
    if (InitiateCommands)
        refresh.StateData = _stateData;
    else if (refresh.StateData)
        _stateData = refresh.StateData;
}

// End of the round.

const EndOfGameRoomData& ZidorRoomSim::GetEndOfGameData(IZidorGameState* gameState) {
    if (_roomData) return *_roomData;
    if (gameState) gameState->SetPlayerRankValues();
    EndOfGameRoomData& data = _roomData.emplace(EndOfGameRoomData{_proto, _sessionID, {}});
    for (const PlayerRankValue& ranked : RankPlayers())
        data.TopPlayers.push_back({_stateData->Players.At(ranked.QzID), ranked.Value});
    return data;
}

std::vector<PlayerRankValue> ZidorRoomSim::RankPlayers() const {
    std::vector<PlayerRankValue> ranking;
    for (const auto& [qzid, player] : _playerStates)
        if (_stateData->Players.Contains(qzid)) ranking.push_back(player.GetRankValue(qzid, *this));
    std::ranges::stable_sort(ranking, std::less<>());
    if (ranking.size() > TOP_PLAYER_COUNT) ranking.resize(TOP_PLAYER_COUNT);
    return ranking;
}

// Bots.

void ZidorRoomSim::SeedBots(int64_t seed) { _botManager = New<BotManager>(RefTo(this), seed); }

int64_t ZidorRoomSim::CreateBot(SimTime joinTime) {
    if (!InitiateCommands) throw InvalidOperationException("this sim cannot be authoritative on creating bots");
    if (!_botManager) SeedBots(LCGRandom::NewSeed());
    const Ref<BotManager> bots = _botManager;
    const int64_t qzid = bots->CreateBot(joinTime);
    _playerStates[qzid].Context = bots->Context();
    return qzid;
}

// The last bingo sets _botManager to null while the bots run, so RunBots and GetNextBotUpdateTime keep a Ref to it.
void ZidorRoomSim::RunBots(SimTime now) {
    if (const Ref<BotManager> bots = _botManager) bots->RunBots(now);
}

SimTime ZidorRoomSim::GetNextBotUpdateTime() const {
    const Ref<BotManager> bots = _botManager;
    return bots ? bots->GetNextUpdateTime() : SimTime::MaxValue;
}

} // namespace Vintrel::Sim::ZidorSim
