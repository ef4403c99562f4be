#pragma once
// Grants entry tokens to players who start a session without any, but at most once per interval. New players get their
// first tokens after a delay.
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
    SimTime GrantTime() const; // when the timer expires; the current time if there is no timer
    SimTimeSpan TimeRemaining() const { return (GrantTime() - Sim()->Now()).ClampAboveZero(); }

    void StartSession();
    void StartGrantTimer(SimTimeSpan interval);
    void GrantToken();
    void OnDueTimer(const SimTimerID&, const AdvanceTarget&) override;

private:
    Ref<FreePortalConfiguration> Configuration() const; // null if the content has no free portal

    std::optional<SimTimerID> _timerId;
    bool _hasGrantedInitial = false;
};

} // namespace Brackwen::Sim::Meta
