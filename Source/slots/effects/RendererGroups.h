#pragma once
// Components that change all graphics of an object and its descendants, and Atlas, a component that provides pictures
// to scripts.
//
//     {"type": "MultiObjectColorControl", "colorPicker": "#ffd34d"}          colours everything except texts
//     {"type": "RendererSortOrder"}, {"type": "OffScreen"}
//     {"type": "Atlas", "sprites": ["slots/fruit/cherry", "slots/fruit/lemon"]}
//
//     object.Get<MultiObjectColorControl>()->SetColorPicker(gold);
//     object.Get<RendererSortOrder>()->SetSortingOrder(2000);                 added to each graphic's original order
//     image.Sprite = coin:GetComponent("Atlas"):GetSprite("slots/fruit/lemon")  in scripts
#include "engine/assets/Picture.h"
#include "engine/ui/Canvas.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class MultiObjectColorControl final : public Component {
public:
    static void Describe(DescriptionOf<MultiObjectColorControl>& type);
    void Enabled() override { Commit(); }
    void FieldsChanged() override;

    Color ColorPicker() const noexcept { return colorPicker; }
    void SetColorPicker(const Color& color);
    void Commit() const;

private:
    Color colorPicker;
};

class RendererSortOrder final : public Component {
public:
    static void Describe(DescriptionOf<RendererSortOrder>& type);
    void Created() override;
    void SetSortingOrder(int32_t offset);

private:
    std::vector<std::pair<Handle<Graphic>, int32_t>> _renderers; // the graphics with their original order
};

// Hides its object's graphics while the object's centre is off the screen.
class OffScreen final : public Component {
public:
    static void Describe(DescriptionOf<OffScreen>& type);
    void Created() override;
    void LateUpdate() override;

private:
    std::vector<Handle<Graphic>> _renderers;
};

class Atlas final : public Component {
public:
    static void Describe(DescriptionOf<Atlas>& type);
    Ref<Picture> GetSprite(int32_t index) const; // null if there is none
    Ref<Picture> GetSprite(std::string_view spriteName) const;

private:
    std::vector<std::string> sprites;
};

} // namespace ZodaDerira2
