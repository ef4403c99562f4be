#include "session/commands/HolographicBindings.h"

namespace Brackwen::Client {

void HolographicEvent::Describe(DescriptionOf<HolographicEvent>&) {}

} // namespace Brackwen::Client
