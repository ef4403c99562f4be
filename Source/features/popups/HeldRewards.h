#pragma once
// The rewards of a round that ended while the game was closed or disconnected. The server keeps them until the player
// returns to the lobby.
//
//     co_await held->Check();
//     if (held->HasRewards()) ForgetTask(held->Show(isInRound));     // triggers "popup_done" at the end
//
// If the player starts another round first, these rewards are paid together with the rewards of that round. In that
// case, call Forget().
#include "features/MetaServices.h"
#include "session/SharedValueFetcher.h"

namespace Brackwen::Client {

class HeldRewards final : public Object {
public:
    HeldRewards(MetaServices services, Ref<SharedValueFetcher> sharedValues)
        : _services(std::move(services)), _sharedValues(std::move(sharedValues)) {}

    Task<> Check();
    bool HasRewards() const noexcept { return _areThere; }
    void Forget() { _areThere = false; }
    // Claims the rewards, then shows them when no panel is open and no round is running.
    Task<> Show(std::function<bool()> isInRound);
    Task<> ClaimWithoutDialog();

private:
    Task<std::vector<GeneratedLoot>> Claim();

    const MetaServices _services;
    const Ref<SharedValueFetcher> _sharedValues;
    bool _areThere = false;
};

} // namespace Brackwen::Client
