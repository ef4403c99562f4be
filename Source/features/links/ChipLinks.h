#pragma once
// Marketing links that contain a gift. The marketing service keeps track of who has already received the gift, and
// reports the result of each tap. A popup then shows the result to the player.
//
//     marketing->IdentifyUser("42");
//     marketing->OnReward = [](ChipLinkStatus status) { … };
#include "core/injection/Container.h"
#include "features/popups/PopupLobby.h"

namespace Brackwen::Client {

enum class ChipLinkStatus : int32_t {
    GrantReward,
    SelfClick,
    AlreadyClicked,
    TooManyClicks,
    ExceedMaxClicksForDay,
    Expired,
    InvalidPost,
    InternalError
};
void Describe(DescriptionOf<ChipLinkStatus>& type);

// A placeholder for the marketing service. It never reports a link. On devices that have the service, the program
// registers a class derived from this one.
class TeakSDKManager : public Object {
public:
    virtual void IdentifyUser(const std::string& id) { (void)id; }

    std::function<void(ChipLinkStatus)> OnReward; // called on the main thread
};

class ChipLinks final : public Object, public IChipLinks {
public:
    ChipLinks(Container& services, const Ref<TeakSDKManager>& marketing);

    bool IsWaiting() const override { return _reward.has_value(); }
    void Show() override;

private:
    void OnReward(ChipLinkStatus status);

    const WeakRef<Container> _services;
    std::optional<ChipLinkStatus> _reward; // the latest result; empty once the player has seen it
};

} // namespace Brackwen::Client
