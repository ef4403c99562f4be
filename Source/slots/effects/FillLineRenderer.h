#pragma once
// A meter that fills along a straight line or a circle. The LineRendererPath on its object draws it.
//
//     {"type": "LineRendererPath", "width": 16, "_color": "#ffd34d"},
//     {"type": "FillLineRenderer", "_direction": "Clockwise", "_radius": 80, "_maxLength": 360, "_points": 40}
//
//     meter._fillAmount = 0.4f, meter.Build();                     // clips needn't call Build()
//     meter.FillAmount = 0.4                                       -- in scripts, also without Build()
#include "slots/Names.h"

namespace ZodaDerira2 {

class FillLineRenderer final : public Component {
public:
    enum class FillDirection : int32_t { Left, Right, Up, Down, Clockwise, CounterClockwise };
    static void Describe(DescriptionOf<FillLineRenderer>& type);
    void Created() override { Build(); }
    void FieldsChanged() override;
    void Build();

    float _fillAmount = 1;
    FillDirection _direction = FillDirection::Left;
    float _maxLength = 100;                 // in degrees for a circle
    float _radius = 100, _startAngle = 360; // for a circle; the angle is clockwise from the top
    int32_t _points = 1;                    // number of straight segments

private:
    Vec3 PointAt(float share) const; // `share` is a fraction of the full length
};
void Describe(DescriptionOf<FillLineRenderer::FillDirection>& type);

} // namespace ZodaDerira2
