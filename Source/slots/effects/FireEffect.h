#pragma once
// Lets fire rise: a picture of it that repeats moves through a rectangle, each at a speed of its own.
//
//     {"name": "Torch", "components": [{"type": "FireEffect", "Renderers": ["Low:ScrolledPicture", "High:ScrolledPicture"],
//                                       "TemperatureCoarse": 0.8}],
//      "children": [{"name": "Low", "components": [{"type": "ScrolledPicture", "_picture": "effects/flames", "_glow": 1}]}, …]}
#include "engine/ui/Canvas.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

// Fills the rectangle of its object with a picture, as often as it takes.
class ScrolledPicture final : public Graphic {
public:
    static void Describe(DescriptionOf<ScrolledPicture>& type);
    void Draw(Painter& painter) override;

    std::string _picture;      // below Data/pictures
    Color _bottom{1, 1, 1, 1}; // of a gradient to `_color` at the top
    float _glow = 0;           // 1 adds its light to what lies below
    Vec2 _tiling{1, 1};        // how often beside each other and above each other
    Vec2 _offset;              // by which part of a picture it begins later
};

class FireEffect final : public Component {
public:
    enum class Axis : int32_t { X, Y };
    static void Describe(DescriptionOf<FireEffect>& type);
    void Enabled() override;
    void Update() override;

private:
    float TilingX = 0.5f, TilingY = 0.5f;
    float ScrollSpeedMin = -1, ScrollSpeedMax = -0.5f; // pictures a second; below 0 they rise
    Axis ScrollAxis = Axis::Y;
    float TemperatureCoarse = 1, TemperatureDetail = 1; // of the embers and of the tips: less is darker
    float Opacity = 1;
    std::vector<Handle<ScrolledPicture>> Renderers;
    std::vector<float> _speeds; // one for each
};
void Describe(DescriptionOf<FireEffect::Axis>& type);

} // namespace ZodaDerira2
