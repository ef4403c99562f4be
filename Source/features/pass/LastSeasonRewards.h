#pragma once
// The rewards that the player has reached in a season of the pass, but not claimed before it ended. They are given when
// the player comes back.
//
//     co_await season->Check();
//     if (season->AreThere()) ForgetTask(season->Show(isInRound)); // "popup_done" is triggered at the end
#include "features/MetaServices.h"
#include "features/pass/ZidorPassManager.h"

namespace Brackwen::Client {

class LastSeasonRewards final : public Object {
public:
    LastSeasonRewards(MetaServices services, Ref<ZidorPassManager> pass)
        : _services(std::move(services)), _pass(std::move(pass)) {}

    Task<> Check();
    bool AreThere() const noexcept { return !_claims.empty(); }
    // Claims the rewards, then shows them: after the round, if the player has begun one in the meantime.
    Task<> Show(std::function<bool()> isInRound);

private:
    const MetaServices _services;
    const Ref<ZidorPassManager> _pass; // may be null
    std::vector<Ref<ISimCommand>> _claims;
};

} // namespace Brackwen::Client
