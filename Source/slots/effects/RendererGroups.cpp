#include "slots/effects/RendererGroups.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "engine/ui/Screen.h"
#include "slots/scripts/ScriptPicture.h"

#include <cmath>

namespace ZodaDerira2 {

void MultiObjectColorControl::Describe(DescriptionOf<MultiObjectColorControl>& type) {
    using Self = MultiObjectColorControl;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, colorPicker)
    type.Property("ColorPicker", &Self::ColorPicker, &Self::SetColorPicker);
    type.Method("Commit", &Self::Commit);
}
QZ_COMPONENT_WITH_METHODS(RendererSortOrder, Component, (), (SetSortingOrder))
QZ_COMPONENT(OffScreen, Component)

void Atlas::Describe(DescriptionOf<Atlas>& type) {
    using Self = Ref<Atlas>;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("sprites", &Atlas::sprites);
    // The overload for numbers must come first, because the other one would also accept a number as a name.
    type.Method("GetSprite", [](const Self& self, int32_t at) { return ScriptPicture::Of(self->GetSprite(at)); });
    type.Method("GetSprite",
                [](const Self& self, const std::string& name) { return ScriptPicture::Of(self->GetSprite(name)); });
}

void MultiObjectColorControl::FieldsChanged() {
    Component::FieldsChanged();
    if (IsActive()) Commit();
}
void MultiObjectColorControl::SetColorPicker(const Color& color) {
    colorPicker = color;
    Commit();
}
void MultiObjectColorControl::Commit() const {
    for (Graphic* graphic : Owner().GetAllBelow<Graphic>(Among::Active))
        if (!CastTo<Label>(graphic)) graphic->_color = colorPicker;
}

void RendererSortOrder::Created() {
    for (Graphic* graphic : Owner().GetAllBelow<Graphic>()) _renderers.emplace_back(graphic, graphic->_order);
}
void RendererSortOrder::SetSortingOrder(int32_t offset) {
    for (const auto& [graphic, order] : _renderers)
        if (graphic) graphic->_order = order + offset;
}

void OffScreen::Created() {
    for (Graphic* graphic : Owner().GetAllBelow<Graphic>(Among::Active)) _renderers.emplace_back(graphic);
}
void OffScreen::LateUpdate() {
    const Vec4 middle = Owner().ToClip.o;
    const bool isSeen = std::max(std::abs(middle.x), std::abs(middle.y)) < middle.w;
    for (const auto& graphic : _renderers)
        if (graphic && graphic->IsEnabled() != isSeen) graphic->SetEnabled(isSeen);
}

Ref<Picture> Atlas::GetSprite(int32_t index) const {
    Screen* screen = Screen::Find(Owner());
    const bool isThere = screen && index >= 0 && index < std::ssize(sprites);
    return isThere ? screen->Files.TryPicture(sprites[static_cast<size_t>(index)]) : nullptr;
}
Ref<Picture> Atlas::GetSprite(std::string_view spriteName) const {
    const auto found = std::ranges::find(sprites, spriteName);
    return found == sprites.end() ? nullptr : GetSprite(static_cast<int32_t>(found - sprites.begin()));
}

} // namespace ZodaDerira2
