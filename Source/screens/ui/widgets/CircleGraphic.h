#pragma once
// Draws a disc or a ring, or an arc of either. CircleGraphicArcFollow follows the end of the arc.
//
//     {"type": "CircleGraphic", "ring": true, "ringThickness": 12, "arcStart": 90, "arcAngle": 240, "reverseArc": true}
//     {"type": "CircleGraphic", "texture": "UI/Portraits/male_1"}                     // a round picture
//     {"type": "CircleGraphic", "ring": true, "ringThickness": 40, "texture": "city/skyline", "uvAsRing": true}
//
// Angles are in degrees, counter-clockwise from the right. The arc is sharp at any size.
#include "engine/assets/Picture.h"
#include "engine/ui/Canvas.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class CircleGraphic final : public Graphic {
public:
    static void Describe(DescriptionOf<CircleGraphic>& type);

    float arcStart = 0, arcAngle = 360;
    bool reverseArc = false; // true: the arc runs clockwise
    bool ring = false;
    float ringThickness = 4;

    std::string texture;   // path of a picture that replaces the plain colour and covers the whole disc
    bool uvAsRing = false; // the picture follows the ring, counter-clockwise from the right, with its lower edge inside
    float ringTiling = 1;  // how many times the picture is repeated around the ring

    void SetArcAngle(float angle) { arcAngle = angle; }
    float ArcEnd() const { return arcStart + (reverseArc ? -arcAngle : arcAngle); }

    void Draw(Painter& painter) override;

private:
    void DrawPicture(Painter& painter, const Picture& picture, Quad quad, float arc) const;
};

// Turns its object to the end of an arc.
class CircleGraphicArcFollow final : public Component {
public:
    static void Describe(DescriptionOf<CircleGraphicArcFollow>& type);
    Handle<CircleGraphic> circleGraphic;

    void LateUpdate() override;
};

} // namespace Brackwen::Client
