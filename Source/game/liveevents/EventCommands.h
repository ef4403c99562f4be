#pragma once
// Commands that store what the player has been told, or has seen, about live events and the town.
#include "game/commands/SimCommand.h"

namespace Brackwen::Sim::Meta::Commands {

class SeenScheduledEventsStartCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SeenScheduledEventsStartCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};
class SeenScheduledEventsEndCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SeenScheduledEventsEndCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

// The player has seen the page that explains the boost. It's the same page for all boosted events.
class SeenBoostInfoPageCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SeenBoostInfoPageCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

// When the player sees the town for the first time, this sends a welcome mail.
class SeenTownCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SeenTownCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
