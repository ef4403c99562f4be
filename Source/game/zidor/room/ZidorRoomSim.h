#pragma once
// The room of a round of bingo: the balls and when they are called, the players, and the called bingos.
//
//     room->HandleCommand(*join);                              // all changes are made by commands
//     if (room->WasBallCalled(room->CommandTime(), 42)) …
//     room->CreateBot(room->Now() + room->GetFrameTimeSpan(TimeSpan::FromSeconds(1)));
//     room->RunBots(room->CommandTime());                      // call regularly
//
// The balls are generated from the seed, so all copies of the room have the same balls. The copy with InitiateCommands
// is authoritative: it determines the time and the result of each command, and runs the bots. All other copies apply
// the commands that the authoritative copy has sent.
//
// HandleCommand is thread-safe. But it also calls the players' simulations, so a room's host runs all of them on one
// thread.
#include "game/zidor/cards/AutoPlay.h"
#include "game/zidor/room/FrameBasedSim.h"
#include "game/zidor/room/PlayerRanking.h"
#include "game/zidor/room/RoomCommands.h"

#include <mutex>

namespace Vintrel::Sim::ZidorSim {

class BotManager;

// A listener that is called for every command that the room has handled.
class IRoomListener {
public:
    virtual ~IRoomListener() = default;
    virtual void HandleBroadcast(RoomCommands::Command& command) = 0;
};

// Provides the players' rank values to the room. The room itself only knows the rank values of its bots.
class IZidorGameState {
public:
    virtual ~IZidorGameState() = default;
    virtual void SetPlayerRankValues() = 0;
};

class ZidorRoomSim final : public FrameBasedSim, public IBallCalls {
public:
    using Command = RoomCommands::Command;
    static constexpr size_t TOP_PLAYER_COUNT = 3;
    static constexpr int32_t POWERBALL_MIN_SPACING = 8;
    static const DeferredSim::SimID SimID;

    // Creates an empty room for deserialization.
    ZidorRoomSim(Ref<DirectEventDispatcher> dispatcher, Ref<IProtoResolver> resolver,
                 const Ref<ElapsedTimeSimTimePolicy>& policy);
    ZidorRoomSim(Ref<DirectEventDispatcher> dispatcher, const ProtoRef<ProtoZidorRoom>& proto,
                 Ref<IProtoResolver> resolver, const Ref<ElapsedTimeSimTimePolicy>& policy, int64_t seed,
                 const Ref<ProtoScriptedZidorGame>& scriptedGame = {});
    ~ZidorRoomSim() override;
    static void Describe(DescriptionOf<ZidorRoomSim>& type);

    SharedKeyExternalIDs SharedExternalIDs() const override { return {}; }
    Ref<ProtoZidorRoom> Proto() const { return _proto.Proto(); }
    Ref<ProtoScriptedZidorGame> ProtoScriptedGame() const;
    ProtoZidorRoom::ERoomType RoomType() const override { return _proto->RoomType; }
    const std::string& SessionID() const noexcept { return _sessionID; }
    void SetSessionID(std::string sessionID);

    // The round begins some seconds after the expected number of players has joined.
    int32_t ExpectedPlayerCount() const noexcept { return _expectedPlayerCount; }
    void SetExpectedPlayerCount(int32_t count);
    TimeSpan RoundStartDelay() const noexcept { return _roundStartDelay; }
    void SetRoundStartDelay(TimeSpan delay) noexcept { _roundStartDelay = delay; }
    bool HasRoundStart() const noexcept { return _roundStartTime != SimTime::MaxValue; }
    SimTime RoundStartTime() const noexcept { return _roundStartTime; } // MaxValue until the time is known
    SimTime RoundEndTime() const;                                       // earlier if all bingos are called
    bool IsRoundOver() const;

    std::span<const int32_t> Balls() const override { return _ballNumbers; } // in calling order
    int32_t TotalBallCount() const noexcept { return static_cast<int32_t>(_ballNumbers.size()); }
    SimTime GetBallCallTime(int32_t index) const override;
    int32_t GetBallsCalled(SimTime time) const;
    int32_t GetBallsRemaining(SimTime time) const { return TotalBallCount() - GetBallsCalled(time); }
    bool WasBallCalled(SimTime time, int32_t number) const;
    bool WasBallPowerball(int32_t number) const; // also works before the ball is called
    SimTimeSpan GetFrameTimeSpan(TimeSpan span) const override { return FrameBasedSim::GetFrameTimeSpan(span); }

    int32_t TotalBingos() const noexcept { return _stateData->TotalBingos; }
    int32_t CalledZidorCount() const noexcept { return static_cast<int32_t>(_stateData->CalledBingos.size()); }
    int32_t RemainingBingos() const { return _stateData->RemainingBingos(); }
    PlayersUpdatedEvent GetPlayerCounts() const;
    bool KnowsPlayer(int64_t qzid) const { return _stateData->Players.Contains(qzid); } // even if they have left
    bool HasLeft(int64_t qzid) const { return KnowsPlayer(qzid) && !_stateData->ActivePlayers.Contains(qzid); }
    bool SetRemainingBingos(const Command& command); // returns false if the number is unchanged

    void HandleCommand(Command& command); // never throws
    void AddListener(const Ref<IRoomListener>& listener);
    void RemoveListener(const Ref<IRoomListener>& listener);

    // Returns the bot's id. Throws unless the room has InitiateCommands.
    int64_t CreateBot(SimTime joinTime);
    void RunBots(SimTime now);
    SimTime GetNextBotUpdateTime() const; // MaxValue if the bots have no scheduled commands
    void DisableBots() { _botManager = nullptr; }
    void SeedBots(int64_t seed); // makes the bots reproducible if called before the first one is created

    void SetPlayerRankValue(int64_t qzid, int32_t value) {
        if (std::exchange(_playerStates[qzid].Value, value) != value) _roomData.reset();
    }
    // The result is cached until another bingo is called or a player's rank value changes. Therefore, a host should set
    // the rank values of all players first.
    const EndOfGameRoomData& GetEndOfGameData(IZidorGameState* gameState);

    bool InitiateCommands = false;

private:
    void DrawBalls(int64_t seed);
    void TryScheduleRound(SimTime earliest);
    int32_t RemainingBingosFor(const Command& command) const;
    bool AllBingosAreCalled() const { return CalledZidorCount() >= TotalBingos(); }

    static const RoomCommands::Handlers<ZidorRoomSim>& CommandHandlers();
    void RunHandler(Command& command);
    void Broadcast(Command& command);
    void HandleJoin(RoomCommands::Join& join);
    void HandleLeave(RoomCommands::Leave& leave);
    void HandleCallZidor(RoomCommands::CallZidor& call);
    void HandleCallJackpot(RoomCommands::CallJackpot& call);
    void HandleRefresh(RoomCommands::Refresh& refresh);
    PlayersUpdatedEvent UpdatePlayers(const Command& command);
    std::vector<PlayerRankValue> RankPlayers() const;

    // State that is sent to players who join.
    ProtoRef<ProtoZidorRoom> _proto;
    ProtoRef<ProtoScriptedZidorGame> _protoScriptedGame;
    std::string _sessionID;
    int32_t _expectedPlayerCount = 1;
    TimeSpan _roundStartDelay = TimeSpan::FromSeconds(10), _roundEndDelay = TimeSpan::FromSeconds(2);
    SimTime _roundStartTime = SimTime::MaxValue;
    SimTime _lastJoinTime = SimTime::MinFrameTime;
    SimTime _lastBingoTime = SimTime::MaxValue; // time of the round's last bingo; not serialized
    Array<int32_t> _ballNumbers;
    std::vector<int32_t> _powerballs; // sorted
    Ref<StateData> _stateData = New<StateData>();

    Ref<BotManager> _botManager;
    Dictionary<int64_t, PlayerState> _playerStates;
    std::optional<EndOfGameRoomData> _roomData;
    std::vector<WeakRef<IRoomListener>> _listeners;
    std::recursive_mutex _mutex; // recursive, because listeners may send commands
};

} // namespace Vintrel::Sim::ZidorSim
