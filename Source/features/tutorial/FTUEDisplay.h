#pragma once
// Small helpers of the tutorial's authors, and of what they draw.
//
//     {"type": "FTUEDisplay", "_label": "Text:Label"}         // which steps are under way
//     {"type": "FTUEDragTargetController"}                    // beside a TimelinePlayer
#include "engine/animation/TimelinePlayer.h"
#include "engine/ui/Label.h"
#include "screens/EngineNames.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Client {

class FTUEDisplay final : public Component {
public:
    static void Describe(DescriptionOf<FTUEDisplay>& type);
    Handle<Label> _label;

    void Update() override;

private:
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
};

// Shows again and again how to drag something, but rests at its first picture while the player touches the screen.
class FTUEDragTargetController final : public Component {
public:
    static void Describe(DescriptionOf<FTUEDragTargetController>& type);
    Handle<TimelinePlayer> animation; // none: the one beside it

    void Update() override;
};

} // namespace Brackwen::Client
