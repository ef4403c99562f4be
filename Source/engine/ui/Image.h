#pragma once
// Draws a box, a disc, a soft shadow or a picture.
//
//     {"type": "Image", "_color": "#ffffff", "_bottom": "#e6defc", "_radius": 14, "_border": 2, "_edge": "#cabdf2"}
//     {"type": "Image", "_picture": "buttons/green"}                       // nine-slice scaling if it has a border
//     {"type": "Image", "_picture": "timer", "_fill": "Radial", "_fillAmount": 0.7}
//
//     image->SetPicture(co_await assets.LoadPicture("rooms/harbour"));
#include "engine/assets/Picture.h"
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

enum class Fill : int32_t { All, FromLeft, FromRight, FromBottom, FromTop, Radial, RadialLeft };
void Describe(DescriptionOf<Fill>& type);

class Image : public Graphic {
public:
    static void Describe(DescriptionOf<Image>& type);
    void Draw(Painter& painter) override;
    Vec2 PreferredSize() override;

    std::string _picture;      // name below Data/pictures; empty for a plain box
    Color _bottom{0, 0, 0, 0}; // lower colour of a gradient; transparent for no gradient
    Color _edge{0, 0, 0, 0};
    float _radius = 0, _border = 0, _softness = 0;
    float _glow = 0;           // 0 for normal blending, 1 for additive blending
    float _gray = 0;           // 1 for greyscale
    bool _keepsAspect = false; // keeps the picture's aspect ratio
    Fill _fill = Fill::All;    // Radial fills clockwise from the top, RadialLeft counterclockwise
    float _fillAmount = 1;

    void SetPicture(const Ref<Picture>& picture); // null removes the picture
    Ref<Picture> GetPicture();                    // null if there is no picture, or if the object isn't in a world
    void SetNativeSize();                         // resizes the object to the picture's size

private:
    Color TintAndGray(Color color) const;
    Rect FindArea(const Picture* picture) const;
    void AddPieces(Painter& painter, const Quad& quad, const Picture& picture) const;
    void AddPart(Painter& painter, const Quad& quad, Rect whole) const;

    Ref<Picture> _given; // set by SetPicture; ignored once `_picture` names another picture
};

} // namespace Qz::Engine
