#pragma once
// The rewards that the player earned in the previous season of the pass but didn't claim before it ended. They are
// granted when the player returns.
//
//     co_await season->Check();
//     if (season->HasRewards()) ForgetTask(season->Show(isInRound)); // "popup_done" is triggered at the end
#include "features/MetaServices.h"
#include "features/pass/ZidorPassManager.h"

namespace Brackwen::Client {

class LastSeasonRewards final : public Object {
public:
    LastSeasonRewards(MetaServices services, Ref<ZidorPassManager> pass)
        : _services(std::move(services)), _pass(std::move(pass)) {}

    Task<> Check(); // finds the unclaimed rewards
    bool HasRewards() const noexcept { return !_claims.empty(); }
    // Claims the rewards, then shows them. If the player has started a round in the meantime, they are shown after the
    // round.
    Task<> Show(std::function<bool()> isInRound);

private:
    const MetaServices _services;
    const Ref<ZidorPassManager> _pass; // may be null
    std::vector<Ref<ISimCommand>> _claims;
};

} // namespace Brackwen::Client
