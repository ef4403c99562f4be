#pragma once
// What the screens of a round ask of other parts of the client. Each is a service of the container. The game service
// must be there; without the others the round goes on without what they do.
#include "session/rounds/IZidorGameService.h"

namespace Brackwen::Client {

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

class IRateUsManager {
public:
    virtual ~IRateUsManager() = default;
    virtual void AddZidorCardInDay(int32_t cards) = 0;
    virtual void SetAppReviewReadyState(const std::string& reason) = 0; // a good moment to ask for a review
    virtual void ResetAppReviewState() = 0;                             // that moment is over
    virtual void ShowRateUsPopupImmediately() = 0;                      // asks him, if there was such a moment
};

} // namespace Brackwen::Client
