#pragma once
// A debug display for the tutorial's authors, and a helper for the tutorial's animations.
//
//     {"type": "FTUEDisplay", "_label": "Text:Label"}         // lists the active steps
//     {"type": "FTUEDragTargetController"}                    // on an object with a TimelinePlayer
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

// Repeats an animation that shows how to drag something. Rests at the first frame while the screen is touched.
class FTUEDragTargetController final : public Component {
public:
    static void Describe(DescriptionOf<FTUEDragTargetController>& type);
    Handle<TimelinePlayer> animation; // null: the TimelinePlayer on this object

    void Update() override;
};

} // namespace Brackwen::Client
