#pragma once
// At the start of a session, creates the player's mailbox if necessary, and deletes expired mail.
#include "game/MetaSimGameSystem.h"

namespace Brackwen::Sim::Mail {

class MailGameSystem final : public Object, public ISynchronizedGameSystem {
public:
    explicit MailGameSystem(Ref<MetaSimGameSystem> metaSim) : _metaSim(std::move(metaSim)) {}

    const Type& SystemType() const override { return TypeOf<MailGameSystem>(); }
    void OnSessionStarted(DateTime sessionNow, const StartSessionOptions& options) override;

private:
    Ref<MetaSimGameSystem> _metaSim;
};

} // namespace Brackwen::Sim::Mail
