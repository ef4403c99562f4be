#include "game/mail/MailGameSystem.h"

#include "game/mail/Mailbox.h"

namespace Brackwen::Sim::Mail {

void MailGameSystem::OnSessionStarted(DateTime sessionNow, const StartSessionOptions& options) {
    const Ref<MetaSimulation> sim = _metaSim->Sim();
    sim->Mailbox().StartSession(*sim, sessionNow, options.QzID);
}

} // namespace Brackwen::Sim::Mail
