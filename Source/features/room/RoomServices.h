#pragma once
// The interfaces through which the screens of a round use other parts of the client. Each is a service in the
// container. Only the game service is required; a round also works without the others.
#include "session/rounds/IZidorGameService.h"

namespace Brackwen::Client {

// What the player wants to do about a lost connection.
enum class ZidorGameConnectivityActionType : int32_t { Init, None, ExitToLobby, Retry, RestartApp, RetrySpecial };

class IZidorGameConnectivityDialogs {
public:
    virtual ~IZidorGameConnectivityDialogs() = default;
    // Completes with the player's choice, or with Retry if the player closes the dialog without one. `retryInPlace` is
    // called for each attempt that the player asks for while the dialog stays open.
    virtual Task<ZidorGameConnectivityActionType> DuringGameFail(std::function<void()> retryInPlace) = 0;
    virtual void RestartAppDueToBadGameState() = 0;
};

class IRateUsManager {
public:
    virtual ~IRateUsManager() = default;
    virtual void AddZidorCardInDay(int32_t cards) = 0;
    virtual void SetAppReviewReadyState(const std::string& reason) = 0; // a good moment to ask for a review
    virtual void ResetAppReviewState() = 0;                             // that moment is over
    virtual void ShowRateUsPopupImmediately() = 0;                      // asks for a review, if a good moment has come
};

} // namespace Brackwen::Client
