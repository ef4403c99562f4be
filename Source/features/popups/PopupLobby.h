#pragma once
// The lobby as popups see it: what they check before they open, and where they open. Those that open by themselves
// share one.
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

// A gift that a link from outside has brought.
class IChipLinks {
public:
    virtual ~IChipLinks() = default;
    virtual bool IsWaiting() const = 0;
    virtual void Show() = 0; // likewise
};

struct PopupLobby final : Object {
    explicit PopupLobby(const Ref<Container>& container);

    const MetaServices Services;
    const Ref<UnlockNews> Unlocks = New<UnlockNews>(Services);
    const Ref<HeldRewards> Rewards;
    const Ref<LastSeasonRewards> LastSeason;
    const Ref<INotificationPrompts> Notifications; // these may be missing
    const Ref<IChipLinks> ChipLinks;
    const Ref<IInAppPurchases> Money;
    const bool IsOffline; // without clubs
    const Ref<PopupContext> Context = New<PopupContext>(Services.Player);
    std::function<bool()> IsInRound = [] { return false; }; // no popups open then; set by the lobby
    std::function<bool()> IsInStreet = [] { return true; }; // not in a casino, at the quests or the clubs; likewise
};

} // namespace Brackwen::Client
