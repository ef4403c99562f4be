#pragma once
// Links that the game's marketing sends out, with a gift for those who tap them. The marketing service knows who has
// received it already, and reports the result of each tap; the popups tell the player.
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

// A stand-in for the marketing service, which never reports a link. Programs for devices that have the service derive
// from this class.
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
    std::optional<ChipLinkStatus> _reward; // the latest result, until the player has seen it
};

} // namespace Brackwen::Client
