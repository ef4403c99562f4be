#pragma once
// What the screens of a round ask of other parts of the client. Each is a service of the container. The game service
// must be there; without the others the round goes on without what they do.
#include "game/zidor/round/RoundEvents.h"
#include "runtime/tasks/Task.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::LocalPlayerCalledJackpotEvent;
using Vintrel::Sim::ZidorSim::LocalPlayerCalledZidorEvent;

// The connection between this client and the room of its round.
class IZidorGameService {
public:
    virtual ~IZidorGameService() = default;

    virtual bool IsConnected() const = 0;
    virtual bool RequiresReconnect() const = 0;
    // Times are in milliseconds.
    virtual Task<bool> ReconnectAsync(int32_t timeout, bool forceReconnect) = 0;
    virtual Task<bool> ResyncTimeAsync(int32_t timeout) = 0;
    virtual void TryProcessOfflineCommands() = 0; // sends what the player did meanwhile
    // Once a frame: takes in what the room has sent. `called` hears of each bingo of this player that it confirms.
    virtual void Update(const std::function<void(const LocalPlayerCalledZidorEvent&)>& called) = 0;
};

// What the player wants to do about a lost connection.
enum class ZidorGameConnectivityActionType : int32_t { Init, None, ExitToLobby, Retry, RestartApp, RetrySpecial };

class IZidorGameConnectivityDialogs {
public:
    virtual ~IZidorGameConnectivityDialogs() = default;
    // Ends with the player's choice; a dialog that he closes without one means Retry. `retryInPlace` is called for each
    // attempt that he asks for while the dialog stays open.
    virtual Task<ZidorGameConnectivityActionType> DuringGameFail(std::function<void()> retryInPlace) = 0;
    virtual void RestartAppDueToBadGameState() = 0;
};

// Who another player is, as far as others may know.
struct OpponentProfile {
    std::string Name;
    std::string Portrait, Badge, Frame; // pictures
};

class IOpponentProfiles {
public:
    virtual ~IOpponentProfiles() = default;
    virtual Task<std::optional<OpponentProfile>> GetSocialPlayerProfile(int64_t qzID) = 0; // none: nobody knows him
};

class IRateUsManager {
public:
    virtual ~IRateUsManager() = default;
    virtual void AddZidorCardInDay(int32_t cards) = 0;
    virtual void SetAppReviewReadyState(const std::string& reason) = 0; // a good moment to ask for a review
};

// Hears what is worth knowing of the rounds that people play.
class IRoundTelemetry {
public:
    virtual ~IRoundTelemetry() = default;
    virtual void CalledZidor(int32_t cardIndex, int32_t totalBingosOnCard) = 0;
    virtual void CalledJackpot(const LocalPlayerCalledJackpotEvent& jackpot) = 0;
    virtual void DesyncDetected(const std::string& what) = 0; // with the client's log
};

} // namespace Brackwen::Client
