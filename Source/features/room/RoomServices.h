#pragma once
// Interfaces to other parts of the client that are used by the screens of a round. Each is a service in the container.
// Only IZidorGameService is required; the others are optional.
#include "session/rounds/IZidorGameService.h"

namespace Brackwen::Client {

// The player's choice when the connection is lost.
enum class ZidorGameConnectivityActionType : int32_t { Init, None, ExitToLobby, Retry, RestartApp, RetrySpecial };

class IZidorGameConnectivityDialogs {
public:
    virtual ~IZidorGameConnectivityDialogs() = default;
    // Asks the player what to do. Completes with the player's choice, or with Retry if the dialog is closed without a
    // choice. `retryInPlace` is called each time the player requests another attempt while the dialog stays open.
    virtual Task<ZidorGameConnectivityActionType> DuringGameFail(std::function<void()> retryInPlace) = 0;
    virtual void RestartAppDueToBadGameState() = 0;
};

class IRateUsManager {
public:
    virtual ~IRateUsManager() = default;
    virtual void AddZidorCardInDay(int32_t cards) = 0;
    virtual void SetAppReviewReadyState(const std::string& reason) = 0; // marks a good moment to ask for a review
    virtual void ResetAppReviewState() = 0;                             // undoes SetAppReviewReadyState()
    virtual void ShowRateUsPopupImmediately() = 0;                      // asks for a review if a good moment was marked
};

} // namespace Brackwen::Client
