#include "session/AppStateChangedEvent.h"

#include "runtime/types/Describe.h"

namespace Brackwen::Client {

void Describe(DescriptionOf<AppStateChange>& type) {
    using enum AppStateChange;
    type.Enumerator("GainedFocus", GainedFocus).Enumerator("LostFocus", LostFocus).Enumerator("Paused", Paused);
    type.Enumerator("Unpaused", Unpaused).Enumerator("Restarting", Restarting).Enumerator("Restarted", Restarted);
    type.Enumerator("Exiting", Exiting);
}

QZ_RECORD(AppStateChangedEvent, StateChange)

} // namespace Brackwen::Client
