#pragma once
// Small helpers for the tutorial's authors, and for its animations.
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

// Shows again and again how to drag something, but rests at its first frame while the player touches the screen.
class FTUEDragTargetController final : public Component {
public:
    static void Describe(DescriptionOf<FTUEDragTargetController>& type);
    Handle<TimelinePlayer> animation; // null: the one on this object

    void Update() override;
};

} // namespace Brackwen::Client
