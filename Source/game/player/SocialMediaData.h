#pragma once
// The player's identity on a social network. Only used for telemetry.
#include "game/commands/SimCommand.h"

namespace Brackwen::Sim::Meta {

struct CapturePlayerSocialMediaDataEvent {
    std::string ProviderName, ProviderId;
    int64_t QZID = 0; // the player's id
    std::string FirstName, LastName, EMail, PlayerAction;
    static void Describe(DescriptionOf<CapturePlayerSocialMediaDataEvent>& type);
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class CapturePlayerSocialMediaDataCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<CapturePlayerSocialMediaDataCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string ProviderName, ProviderId, FirstName, LastName, EMail, PlayerAction;
};

} // namespace Brackwen::Sim::Meta::Commands
