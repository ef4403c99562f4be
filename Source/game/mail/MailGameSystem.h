#pragma once
// Makes the player's mailbox, and tidies it up, when a session starts.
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
