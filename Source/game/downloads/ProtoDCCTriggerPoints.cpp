#include "game/downloads/ProtoDCCTriggerPoints.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void ProtoDCCTriggerPoints::Describe(DescriptionOf<ProtoDCCTriggerPoints>& type) {
    ProtoDescription b(type);
    b.Category("dcc_trigger_points");
    KEY(screen, "screen");
    KEY(interval, "interval");
    KEY(scene, "scene");
    KEY(actionNames, "ui_action_names");
    KEY(pointType, "point_type");
}

void ProtoDCCTriggerPoints::InitForLoading() {
    screen = "loading";
    interval = 0;
    scene = "Vintrel";
    pointType = "TriggerPoint_Loading";
    actionNames.clear();
}

} // namespace Brackwen::Sim::Proto
