#pragma once
// Links that the game's marketing sends around, with a gift for who taps them. The marketing service knows who has had
// it already, and says what became of a tap; the popups tell the player.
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

// This one stands for what isn't there: nobody ever sends a link. A device that has the real one derives from it.
class TeakSDKManager : public Object {
public:
    virtual void IdentifyUser(const std::string& id) { (void)id; }

    std::function<void(ChipLinkStatus)> OnReward; // on the main thread
};

class ChipLinks final : public Object, public IChipLinks {
public:
    ChipLinks(Container& services, const Ref<TeakSDKManager>& marketing);

    bool IsWaiting() const override { return _reward.has_value(); }
    void Show() override;

private:
    void OnReward(ChipLinkStatus status);

    const WeakRef<Container> _services;
    std::optional<ChipLinkStatus> _reward; // the latest
};

} // namespace Brackwen::Client
