#pragma once
// The rewards of a round whose end the player didn't see, because the game was closed or the connection was lost. They
// wait on the server until the player is back in the lobby.
//
//     co_await held->Check();
//     if (held->AreThere()) ForgetTask(held->Show(isInRound));     // "popup_done" follows at the end
//
// The next round pays them, too, so there is nothing left once the player begins one.
#include "features/MetaServices.h"
#include "session/SharedValueFetcher.h"

namespace Brackwen::Client {

class HeldRewards final : public Object {
public:
    HeldRewards(MetaServices services, Ref<SharedValueFetcher> sharedValues)
        : _services(std::move(services)), _sharedValues(std::move(sharedValues)) {}

    Task<> Check();
    bool AreThere() const noexcept { return _areThere; }
    void Forget() { _areThere = false; }
    // Pays the rewards first, which takes a while: the player may have begun a round by then, and sees them afterwards.
    Task<> Show(std::function<bool()> isInRound);
    Task<> Pay(); // pays the rewards without a dialog

private:
    Task<std::vector<GeneratedLoot>> Claim();

    const MetaServices _services;
    const Ref<SharedValueFetcher> _sharedValues;
    bool _areThere = false;
};

} // namespace Brackwen::Client
