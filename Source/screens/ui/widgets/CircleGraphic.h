#pragma once
// A disc or a ring, or an arc of it; and what rides on the end of that.
//
//     {"type": "CircleGraphic", "ring": true, "ringThickness": 12, "arcStart": 90, "arcAngle": 240, "reverseArc": true}
//
// Angles are degrees, from the right and against the clock. The arc is as sharp at any size.
#include "engine/ui/Canvas.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class CircleGraphic final : public Graphic {
public:
    static void Describe(DescriptionOf<CircleGraphic>& type);

    float arcStart = 0, arcAngle = 360;
    bool reverseArc = false; // it runs with the clock
    bool ring = false;
    float ringThickness = 4;

    void SetArcAngle(float angle) { arcAngle = angle; }
    float ArcEnd() const { return arcStart + (reverseArc ? -arcAngle : arcAngle); }

    void Draw(Painter& painter) override;
};

// Turns its object to the end of an arc.
class CircleGraphicArcFollow final : public Component {
public:
    static void Describe(DescriptionOf<CircleGraphicArcFollow>& type);
    Handle<CircleGraphic> circleGraphic;

    void LateUpdate() override;
};

} // namespace Brackwen::Client
