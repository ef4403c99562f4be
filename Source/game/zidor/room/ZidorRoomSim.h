#pragma once
// The room of one round of bingo: its balls and when they are called, who is there, and who has a bingo.
//
//     room->HandleCommand(*join);                              // everything that happens is a command
//     if (room->WasBallCalled(room->CommandTime(), 42)) …
//     room->CreateBot(room->Now() + room->GetFrameTimeSpan(TimeSpan::FromSeconds(1)));
//     room->RunBots(room->CommandTime());                      // again and again
//
// The balls depend on the seed, so everybody who builds the room has the same ones. The room with InitiateCommands
// decides when a command was handled and what its result is, and has the bots. All other copies apply the commands that
// it has sent.
//
// HandleCommand may be called from several threads. It calls the players' simulations, though, so a room's host uses
// one thread for all of them.
#include "game/zidor/cards/AutoPlay.h"
#include "game/zidor/room/FrameBasedSim.h"
#include "game/zidor/room/PlayerRanking.h"
#include "game/zidor/room/RoomCommands.h"

#include <mutex>

namespace Vintrel::Sim::ZidorSim {

class BotManager;

// Called for every command that the room has handled.
class IRoomListener {
public:
    virtual ~IRoomListener() = default;
    virtual void HandleBroadcast(RoomCommands::Command& command) = 0;
};

// Sets the rank values of the players. The room itself only knows those of its bots.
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

    // Creates an empty room, to be filled with what the host has sent.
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

    // The round begins some seconds after this many players have joined.
    int32_t ExpectedPlayerCount() const noexcept { return _expectedPlayerCount; }
    void SetExpectedPlayerCount(int32_t count);
    TimeSpan RoundStartDelay() const noexcept { return _roundStartDelay; }
    void SetRoundStartDelay(TimeSpan delay) noexcept { _roundStartDelay = delay; }
    bool HasRoundStart() const noexcept { return _roundStartTime != SimTime::MaxValue; }
    SimTime RoundStartTime() const noexcept { return _roundStartTime; } // MaxValue until it is known
    SimTime RoundEndTime() const;                                       // unless all bingos are called before
    bool IsRoundOver() const;

    std::span<const int32_t> Balls() const override { return _ballNumbers; } // in the order of the calls
    int32_t TotalBallCount() const noexcept { return static_cast<int32_t>(_ballNumbers.size()); }
    SimTime GetBallCallTime(int32_t index) const override;
    int32_t GetBallsCalled(SimTime time) const;
    int32_t GetBallsRemaining(SimTime time) const { return TotalBallCount() - GetBallsCalled(time); }
    bool WasBallCalled(SimTime time, int32_t number) const;
    bool WasBallPowerball(int32_t number) const; // also before it is called
    SimTimeSpan GetFrameTimeSpan(TimeSpan span) const override { return FrameBasedSim::GetFrameTimeSpan(span); }

    int32_t TotalBingos() const noexcept { return _stateData->TotalBingos; }
    int32_t CalledZidorCount() const noexcept { return static_cast<int32_t>(_stateData->CalledBingos.size()); }
    int32_t RemainingBingos() const { return _stateData->RemainingBingos(); }
    PlayersUpdatedEvent PlayersNow() const;
    bool KnowsPlayer(int64_t qzid) const { return _stateData->Players.Contains(qzid); } // even after they left
    bool HasLeft(int64_t qzid) const { return KnowsPlayer(qzid) && !_stateData->ActivePlayers.Contains(qzid); }
    bool SetRemainingBingos(const Command& command); // false if the number is the same

    void HandleCommand(Command& command); // never throws
    void AddListener(const Ref<IRoomListener>& listener);
    void RemoveListener(const Ref<IRoomListener>& listener);

    // Returns the bot's id. Throws unless the room has InitiateCommands.
    int64_t CreateBot(SimTime joinTime);
    void RunBots(SimTime now);
    SimTime GetNextBotUpdateTime() const; // MaxValue if none has anything to do
    void DisableBots() { _botManager = nullptr; }
    void SeedBots(int64_t seed); // call it before the first bot is created, to get the same bots again

    void SetPlayerRankValue(int64_t qzid, int32_t value) {
        if (std::exchange(_playerStates[qzid].Value, value) != value) _roomData.reset();
    }
    // The result is kept until there is another bingo or a player's value changes, so a host sets the values of all
    // players first.
    const EndOfGameRoomData& GetEndOfGameData(IZidorGameState* gameState);

    bool InitiateCommands = false;

private:
    void DrawBalls(int64_t seed);
    void TryStartRound(SimTime earliest);
    int32_t RemainingBingosFor(const Command& command) const;
    bool AllBingosAreCalled() const { return CalledZidorCount() >= TotalBingos(); }

    static const RoomCommands::Handlers<ZidorRoomSim>& CommandHandlers();
    void Handle(Command& command);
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
    SimTime _lastBingoTime = SimTime::MaxValue; // when the last bingo of the round was called
    Array<int32_t> _ballNumbers;
    std::vector<int32_t> _powerballs; // sorted
    Ref<StateData> _stateData = New<StateData>();

    Ref<BotManager> _botManager;
    Dictionary<int64_t, PlayerState> _playerStates;
    std::optional<EndOfGameRoomData> _roomData;
    std::vector<WeakRef<IRoomListener>> _listeners;
    std::recursive_mutex _mutex; // for handling commands; a listener may send another one
};

} // namespace Vintrel::Sim::ZidorSim
