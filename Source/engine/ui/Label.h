#pragma once
// Displays text with RichText markup. Fields may be changed at any time; the layout is then updated automatically.
//
//     {"type": "Label", "_text": "Buy a card", "_size": 40, "_leastSize": 20, "_style": {"outline": 4, "edge": "#12753a"}}
//
//     label->_text = "<sprite=chips> 500";
//     if (const std::string* link = label->LinkAt(event.position)) Open(*link);
#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

// The gradient, outline and shadow of letters. Labels that should look alike use the same style.
struct TextStyle {
    static void Describe(DescriptionOf<TextStyle>& type);
    Color bottom{0, 0, 0, 0}; // bottom colour of each line's gradient; transparent for no gradient
    float outline = 0;        // width, limited to a seventh of the final text size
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
    std::string _font; // a font in Data/fonts; empty for the game's default font
    float _size = 32;
    float _leastSize = 0; // minimum size to which text shrinks if it doesn't fit; 0 disables shrinking
    bool _wraps = false;
    bool _isPlain = false;       // for untrusted text: displays markup literally, and truncates very long text
    float _align = 0.5f;         // 0 left, 1 right
    float _verticalAlign = 0.5f; // 0 bottom, 1 top
    float _lineSpacing = 1;
    TextStyle _style;

    const std::string* LinkAt(Vec2 pixel); // returns the id of the link at `pixel`, or null
    const TextLayout& Layout();            // the text's layout in the object's current rectangle
    Vec2 Corner();                         // the text's upper left corner, in the object's local space

private:
    // The inputs of the cached layout.
    struct Source {
        std::string text, font;
        bool isPlain = false, wraps = false;
    };
    struct Constraints {
        float size = 0, leastSize = 0, align = 0, lineSpacing = 0;
        Vec2 box;
        bool wraps = false;
        bool operator==(const Constraints&) const = default;
    };
    struct Measured {
        float size = 0, lineSpacing = 0;
        std::optional<Vec2> unbroken;
        float width = -1, height = 0; // the last measured width, and the height at that width
    };
    bool UpdateText(); // returns false if there is no screen, which provides the fonts
    Measured& GetMeasured();
    void DrawMarks(Painter& painter, Vec2 offset,
                   const std::function<void(const TextLayout::Mark&, Quad&)>& applyStyle);
    void DrawPictures(Painter& painter);

    std::optional<Source> _source;
    std::optional<Constraints> _constraints;
    Measured _measured;
    TextLayout _layout;
};

} // namespace Qz::Engine
