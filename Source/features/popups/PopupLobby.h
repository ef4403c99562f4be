#pragma once
// The services and lobby state that popups use. All popups that open automatically share one PopupLobby.
#include "features/pass/LastSeasonRewards.h"
#include "features/popups/HeldRewards.h"
#include "features/popups/UnlockNews.h"
#include "features/store/InAppPurchases.h"
#include "game/liveevents/Popups.h"

namespace Brackwen::Client {

// The pending prompt that asks for permission to send notifications. Without this service, there is no prompt.
class INotificationPrompts {
public:
    virtual ~INotificationPrompts() = default;
    virtual bool HasPendingPermissionPrompt() const = 0;
    virtual void ShowWaitingPermissionPrompt() = 0; // triggers "popup_done" after the prompt has closed
};

// A gift from a link that the player opened outside the game.
class IChipLinks {
public:
    virtual ~IChipLinks() = default;
    virtual bool IsWaiting() const = 0;
    virtual void Show() = 0; // triggers "popup_done" after the gift's dialog has closed
};

struct PopupLobby final : Object {
    explicit PopupLobby(const Ref<Container>& container);

    const MetaServices Services;
    const Ref<UnlockNews> Unlocks = New<UnlockNews>(Services);
    const Ref<HeldRewards> Rewards;
    const Ref<LastSeasonRewards> LastSeason;
    const Ref<INotificationPrompts> Notifications; // Notifications, ChipLinks and Purchases may be null
    const Ref<IChipLinks> ChipLinks;
    const Ref<IInAppPurchases> Purchases;
    const bool IsOffline; // clubs are unavailable offline
    const Ref<PopupContext> Context = New<PopupContext>(Services.Player);
    std::function<bool()> IsInRound = [] { return false; }; // set by the lobby; popups don't open during a round
    // Set by the lobby. False in casinos, and on the quest and club screens.
    std::function<bool()> IsInStreet = [] { return true; };
};

} // namespace Brackwen::Client
