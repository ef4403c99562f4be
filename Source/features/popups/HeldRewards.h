#pragma once
// The rewards of a round whose end the player didn't see, because the game was closed or the connection was lost. They
// wait on the server until the player is back in the lobby.
//
//     co_await held->Check();
//     if (held->AreThere()) ForgetTask(held->Show(isInRound));     // "popup_done" follows at the end
//
// If the player begins another round, these rewards are paid together with that round's, and forgotten here.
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
    // Claims the rewards, then shows them: after the round, if the player has begun one in the meantime.
    Task<> Show(std::function<bool()> isInRound);
    Task<> Pay(); // pays the rewards without a dialog

private:
    Task<std::vector<GeneratedLoot>> Claim();

    const MetaServices _services;
    const Ref<SharedValueFetcher> _sharedValues;
    bool _areThere = false;
};

} // namespace Brackwen::Client
