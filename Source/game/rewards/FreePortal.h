#pragma once
// Gives the player an entry token whenever he starts a session without one: a new player some time after his first.
//
//     "misc": {"free_portal": {"resource": "resources.voucher", "amount": 1, "initial_delay": "10m"}}
#include "game/MetaSimObject.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {
class FreePortalConfiguration;
}

namespace Brackwen::Sim::Meta {

class FreePortal final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    static constexpr std::string_view LogChannel = "FreePortal";

    static void Describe(DescriptionOf<FreePortal>& type);

    bool HasToken() const;
    SimTime GrantTime() const; // now if nothing is on its way
    SimTimeSpan TimeRemaining() const { return (GrantTime() - Sim()->Now()).ClampAboveZero(); }

    void StartSession();
    void StartGrantTimer(SimTimeSpan interval);
    void GrantToken();
    void OnDueTimer(const SimTimerID&, const AdvanceTarget&) override { GrantToken(); }

private:
    Ref<FreePortalConfiguration> Configuration() const; // empty if content has no portal

    std::optional<SimTimerID> _timerId;
    bool _hasGrantedInitial = false;
};

} // namespace Brackwen::Sim::Meta
