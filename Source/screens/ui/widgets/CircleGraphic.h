#pragma once
// A disc or a ring, or an arc of it; and what rides on the end of that.
//
//     {"type": "CircleGraphic", "ring": true, "ringThickness": 12, "arcStart": 90, "arcAngle": 240, "reverseArc": true}
//     {"type": "CircleGraphic", "texture": "UI/Portraits/male_1"}                     // a round picture
//     {"type": "CircleGraphic", "ring": true, "ringThickness": 40, "texture": "city/skyline", "uvAsRing": true}
//
// Angles are degrees, from the right and against the clock. The arc is as sharp at any size.
#include "engine/assets/Picture.h"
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

    std::string texture;   // a picture in place of the plain colour: lies over the whole disc
    bool uvAsRing = false; // or runs along the ring, against the clock from the right, with its lower edge inside
    float ringTiling = 1;  // so many times around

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
