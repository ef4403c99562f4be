#pragma once
// Animates fire: repeating pictures of flames scroll through their rectangles, each at its own speed.
//
//     {"name": "Torch", "components": [{"type": "FireEffect", "Renderers": ["Low:ScrolledPicture", "High:ScrolledPicture"],
//                                       "TemperatureCoarse": 0.8}],
//      "children": [{"name": "Low", "components": [{"type": "ScrolledPicture", "_picture": "effects/flames", "_glow": 1}]}, …]}
#include "engine/ui/Canvas.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

// Tiles its object's rectangle with a picture.
class ScrolledPicture final : public Graphic {
public:
    static void Describe(DescriptionOf<ScrolledPicture>& type);
    void Draw(Painter& painter) override;

    std::string _picture;      // path below Data/pictures
    Color _bottom{1, 1, 1, 1}; // colour at the bottom of a gradient; `_color` is at the top
    float _glow = 0;           // 1: additive blending
    Vec2 _tiling{1, 1};        // number of repetitions across and up
    Vec2 _offset;              // the point of the picture that is in the lower left corner, as a share of its size
};

class FireEffect final : public Component {
public:
    enum class Axis : int32_t { X, Y };
    static void Describe(DescriptionOf<FireEffect>& type);
    void Enabled() override;
    void Update() override;

private:
    float TilingX = 0.5f, TilingY = 0.5f;
    float ScrollSpeedMin = -1, ScrollSpeedMax = -0.5f; // pictures per second; flames rise if negative
    Axis ScrollAxis = Axis::Y;
    float TemperatureCoarse = 1, TemperatureDetail = 1; // for the embers and the tips; lower is darker
    float Opacity = 1;
    std::vector<Handle<ScrolledPicture>> Renderers;
    std::vector<float> _speeds; // one for each of the Renderers
};
void Describe(DescriptionOf<FireEffect::Axis>& type);

} // namespace ZodaDerira2
