#pragma once
// Fills a line along a straight path or around a circle, like a meter. The line is the LineRendererPath on its object.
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
    float _maxLength = 100;                 // degrees for a circle
    float _radius = 100, _startAngle = 360; // for a circle; the angle counts clockwise from the top
    int32_t _points = 1;                    // the number of straight pieces

private:
    Vec3 At(float share) const; // the point at this share of the whole length
};
void Describe(DescriptionOf<FillLineRenderer::FillDirection>& type);

} // namespace ZodaDerira2
