#pragma once
// The rewards of a round that ended while the game was closed or disconnected. The server keeps them until the player
// returns to the lobby.
//
//     co_await held->Check();                                        // completes when the server has answered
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
    bool HasRewards() const { return _areThere && _areThere.HasSucceeded() && _areThere.Result(); }
    void Forget() { _areThere = {}; } // also ignores an answer that hasn't arrived yet
    // Claims the rewards, then shows them when no panel is open and no round is running.
    Task<> Show(std::function<bool()> isInRound);
    Task<> ClaimWithoutDialog(); // waits for the answer

private:
    Task<std::vector<GeneratedLoot>> Claim();

    const MetaServices _services;
    const Ref<SharedValueFetcher> _sharedValues;
    Task<bool> _areThere; // the server's answer; null before Check() and after Forget()
};

} // namespace Brackwen::Client
