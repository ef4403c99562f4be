#pragma once
// Sends mail to the player's mailbox. Rewards only need this interface; Mailbox.h has the rest.
#include "content/Names.h"
#include "game/SimContext.h"

namespace Brackwen::Sim::Proto {
template<class TContext> class ProtoMailMessageTemplate;
}

namespace Brackwen::Sim::Meta {

class MetaSimulation;

class IMailSystem {
public:
    using SystemMail = ProtoMailMessageTemplate<ISimContext<MetaSimulation>>;

    virtual ~IMailSystem() = default;
    virtual bool IsReady() const = 0; // whether the player has a mailbox
    // Sends the mail with the attachments defined in its template.
    virtual void SendSystemMailMessage(MetaSimulation& sim, const Ref<SystemMail>& mail) = 0;
};

} // namespace Brackwen::Sim::Meta
