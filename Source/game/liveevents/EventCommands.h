#pragma once
// Commands that record what the player has seen: starts and ends of live events, the page about boosts, and the town.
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

// Records that the player has seen the page that explains boosts. All boosted events share this page.
class SeenBoostInfoPageCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SeenBoostInfoPageCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

// Sends a welcome mail when the player sees the town for the first time.
class SeenTownCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SeenTownCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
