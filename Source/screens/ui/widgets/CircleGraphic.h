#pragma once
// A disc or a ring, or an arc of one; and a component that follows the end of the arc.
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
    bool reverseArc = false; // it runs clockwise
    bool ring = false;
    float ringThickness = 4;

    std::string texture;   // a picture in place of the plain colour: covers the whole disc
    bool uvAsRing = false; // the picture runs along the ring, counter-clockwise from the right, its lower edge inside
    float ringTiling = 1;  // how many times around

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
