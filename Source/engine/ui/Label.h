#pragma once
// A text, with the marks of RichText. Its fields may be set at any time: it is laid out again when one has changed.
//
//     {"type": "Label", "_text": "Buy a card", "_size": 40, "_leastSize": 20, "_style": {"outline": 4, "edge": "#12753a"}}
//
//     label->_text = "<sprite=chips> 500";
//     if (const std::string* link = label->LinkAt(event.position)) Open(*link);
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

// The decoration of letters. Labels that should look alike use the same style.
struct TextStyle {
    static void Describe(DescriptionOf<TextStyle>& type);
    Color bottom{0, 0, 0, 0}; // the lower colour of a gradient in each line; transparent: no gradient
    float outline = 0;        // at most a seventh of the size that the text has after shrinking
    Color edge{0, 0, 0, 1};
    Color shadow{0, 0, 0, 0};
    Vec2 shadowOffset{0, -3};
    float shadowSoftness = 2;
};

class Label : public Graphic {
public:
    static void Describe(DescriptionOf<Label>& type);
    void Draw(Painter& painter) override;
    Vec2 PreferredSize() override;
    float PreferredHeight(float width) override;

    std::string _text;
    std::string _font; // below Data/fonts; the game's own if empty
    float _size = 32;
    float _leastSize = 0; // a text that doesn't fit shrinks, but not below this size; 0: never
    bool _wraps = false;
    bool _isPlain = false;       // for what players wrote: shows marks as they are written, and cuts endless texts
    float _align = 0.5f;         // 0 left, 1 right
    float _verticalAlign = 0.5f; // 0 bottom, 1 top
    float _lineSpacing = 1;
    TextStyle _style;

    const std::string* LinkAt(Vec2 pixel); // its id; null if there is none
    const TextLayout& Layout();            // as it is laid out in its rectangle now
    Vec2 Corner();                         // its upper left, in the object's own space

private:
    // The input of a layout.
    struct Source {
        std::string text, font;
        bool isPlain = false, wraps = false;
    };
    struct Room {
        float size = 0, leastSize = 0, align = 0, lineSpacing = 0;
        Vec2 box;
        bool wraps = false;
        bool operator==(const Room&) const = default;
    };
    struct Measured {
        float size = 0, lineSpacing = 0;
        std::optional<Vec2> unbroken;
        float width = -1, height = 0; // the height that goes with this width
    };
    bool Shape(); // false outside a world, where there are no fonts
    Measured& Measure();
    void DrawMarks(Painter& painter, Vec2 offset, const std::function<void(const TextLayout::Mark&, Quad&)>& look);
    void DrawSprites(Painter& painter);

    std::optional<Source> _source;
    std::optional<Room> _room;
    Measured _measured;
    TextLayout _layout;
};

} // namespace Qz::Engine
