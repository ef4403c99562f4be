#include "session/SessionEvents.h"

#include "runtime/types/Describe.h"

namespace Brackwen::Client {

void SessionResetRequestEvent::Describe(DescriptionOf<SessionResetRequestEvent>&) {}
void DCCServerRequestUpdateEvent::Describe(DescriptionOf<DCCServerRequestUpdateEvent>&) {}
QZ_RECORD(SessionEvents, Events)

} // namespace Brackwen::Client
