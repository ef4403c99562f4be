#pragma once
// Lets fire rise: repeating pictures of it scroll through their rectangles, each at its own speed.
//
//     {"name": "Torch", "components": [{"type": "FireEffect", "Renderers": ["Low:ScrolledPicture", "High:ScrolledPicture"],
//                                       "TemperatureCoarse": 0.8}],
//      "children": [{"name": "Low", "components": [{"type": "ScrolledPicture", "_picture": "effects/flames", "_glow": 1}]}, …]}
#include "engine/ui/Canvas.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

// Fills the rectangle of its object with copies of a picture.
class ScrolledPicture final : public Graphic {
public:
    static void Describe(DescriptionOf<ScrolledPicture>& type);
    void Draw(Painter& painter) override;

    std::string _picture;      // below Data/pictures
    Color _bottom{1, 1, 1, 1}; // the start of a gradient to `_color` at the top
    float _glow = 0;           // 1 adds its light to what is below
    Vec2 _tiling{1, 1};        // how often the picture repeats across and up
    Vec2 _offset;              // where the first copy starts, as a share of the picture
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
    float TemperatureCoarse = 1, TemperatureDetail = 1; // for the embers and for the tips: less is darker
    float Opacity = 1;
    std::vector<Handle<ScrolledPicture>> Renderers;
    std::vector<float> _speeds; // one for each of the Renderers
};
void Describe(DescriptionOf<FireEffect::Axis>& type);

} // namespace ZodaDerira2
