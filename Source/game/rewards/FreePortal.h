#pragma once
// Gives players an entry token when they start a session without one, but at most one in each interval. New players get
// their first one after a delay.
//
//     "misc": {"free_portal": {"resource": "resources.voucher", "amount": 1, "initial_delay": "10m", "interval": "2h"}}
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
    SimTime GrantTime() const; // now if there is nothing to wait for
    SimTimeSpan TimeRemaining() const { return (GrantTime() - Sim()->Now()).ClampAboveZero(); }

    void StartSession();
    void StartGrantTimer(SimTimeSpan interval);
    void GrantToken();
    void OnDueTimer(const SimTimerID&, const AdvanceTarget&) override;

private:
    Ref<FreePortalConfiguration> Configuration() const; // null if content has no portal

    std::optional<SimTimerID> _timerId;
    bool _hasGrantedInitial = false;
};

} // namespace Brackwen::Sim::Meta
