#pragma once
// The services and the state of the lobby that popups use. All popups that open by themselves share one PopupLobby.
#include "features/pass/LastSeasonRewards.h"
#include "features/popups/HeldRewards.h"
#include "features/popups/UnlockNews.h"
#include "features/store/InAppPurchases.h"
#include "game/liveevents/Popups.h"

namespace Brackwen::Client {

// The pending question whether the player wants notifications. Without this service, there is none.
class INotificationPrompts {
public:
    virtual ~INotificationPrompts() = default;
    virtual bool HasPendingPermissionPrompt() const = 0;
    virtual void ShowWaitingPermissionPrompt() = 0; // "popup_done" follows when it has closed
};

// A gift from a link that the player has opened outside the game.
class IChipLinks {
public:
    virtual ~IChipLinks() = default;
    virtual bool IsWaiting() const = 0;
    virtual void Show() = 0; // "popup_done" follows when it has closed
};

struct PopupLobby final : Object {
    explicit PopupLobby(const Ref<Container>& container);

    const MetaServices Services;
    const Ref<UnlockNews> Unlocks = New<UnlockNews>(Services);
    const Ref<HeldRewards> Rewards;
    const Ref<LastSeasonRewards> LastSeason;
    const Ref<INotificationPrompts> Notifications; // this, ChipLinks and Money may be null
    const Ref<IChipLinks> ChipLinks;
    const Ref<IInAppPurchases> Money;
    const bool IsOffline; // offline, there are no clubs
    const Ref<PopupContext> Context = New<PopupContext>(Services.Player);
    std::function<bool()> IsInRound = [] { return false; }; // no popups open during a round; set by the lobby
    // False in a casino, at the quests and at the clubs; set by the lobby.
    std::function<bool()> IsInStreet = [] { return true; };
};

} // namespace Brackwen::Client
