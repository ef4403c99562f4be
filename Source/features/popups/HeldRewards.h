#pragma once
// What the player won in a round whose end he didn't see, because the game was closed or the line broke. It waits on
// the server until he is back in the lobby.
//
//     co_await held->Check();
//     if (held->AreThere()) ForgetTask(held->Show());              // "popup_done" tells when that is over
//
// The next round pays it, too, so there is nothing left once the player begins one.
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
    Task<> Show(); // pays it first
    Task<> Pay();  // where no dialog may come

private:
    Task<std::vector<GeneratedLoot>> Claim();

    const MetaServices _services;
    const Ref<SharedValueFetcher> _sharedValues;
    bool _areThere = false;
};

} // namespace Brackwen::Client
