#pragma once
// What shows on a screen. A canvas has a fixed height, or stands in the world; below it, later objects lie over
// earlier.
#include "engine/scene/SceneObject.h"
#include "engine/text/Font.h"
#include "runtime/types/Delegate.h"

namespace Qz::Engine {

class Painter {
public:
    Batch& batch;
    Font& font;
    Vec2 screen;
    float alpha = 1;
};

// Lays out and draws all canvases below.
void DrawCanvases(SceneObject& root, Painter& painter);

class Canvas : public Component {
public:
    static void Describe(DescriptionOf<Canvas>& type);
    float _height = 720;
    bool _isInWorld = false; // then seen by a camera that stands `_distance` before it
    float _distance = 1400;
};

class CanvasGroup : public Component {
public:
    static void Describe(DescriptionOf<CanvasGroup>& type);
    float Alpha = 1;
    bool Interactable = true;
};

class Graphic : public Component {
public:
    static void Describe(DescriptionOf<Graphic>& type);
    virtual void Draw(Painter& painter) = 0;
    Color _color;
    bool _takesTaps = true;
};

class Image : public Graphic {
public:
    static void Describe(DescriptionOf<Image>& type);
    void Draw(Painter& painter) override;
    Color _bottom{0, 0, 0, 0}; // of a gradient; none if clear
    Color _edge{0, 0, 0, 0};
    float _radius = 0, _border = 0, _softness = 0;
    std::vector<float> _picture; // where it lies on the texture: x, y, width, height, corner
};

class Label : public Graphic {
public:
    static void Describe(DescriptionOf<Label>& type);
    void Draw(Painter& painter) override;
    void SetText(std::string text) { _text = std::move(text), _run.reset(); }
    std::string _text;
    float _size = 32, _outline = 0, _align = 0.5f;
    Color _edge{0, 0, 0, 1}, _bottom{0, 0, 0, 0};

private:
    std::optional<TextRun> _run;
};

class Mask : public Component {
public:
    static void Describe(DescriptionOf<Mask>& type);
    float _radius = 0;
};

class Grid : public Component {
public:
    static void Describe(DescriptionOf<Grid>& type);
    void Arrange();
    int32_t _columns = 1, _rows = 1;
    float _spacing = 0;
};

class Button : public Component {
public:
    static void Describe(DescriptionOf<Button>& type);
    Delegate<void(Button&)> Clicked;
    bool Interactable = true;
};

} // namespace Qz::Engine
