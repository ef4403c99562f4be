#include "game/downloads/ProtoDCCTriggerPoints.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void ProtoDCCTriggerPoints::Describe(DescriptionOf<ProtoDCCTriggerPoints>& type) {
    ProtoDescription b(type);
    b.Category("dcc_trigger_points");
    QZ_KEY(screen, "screen");
    QZ_KEY(interval, "interval");
    QZ_KEY(scene, "scene");
    QZ_KEY(actionNames, "ui_action_names");
    QZ_KEY(pointType, "point_type");
}

void ProtoDCCTriggerPoints::InitForLoading() {
    screen = "loading";
    interval = 0;
    scene = "Vintrel";
    pointType = "TriggerPoint_Loading";
    actionNames.clear();
}

} // namespace Brackwen::Sim::Proto
