#include "screens/ui/ElementHelpers.h"

#include "runtime/text/Strings.h"

namespace Brackwen::Client::UI::GuiHelper {

void SetText(Label* label, std::string_view text) {
    if (label) label->_text = Replace(text, "\\n", "\n");
}
void SetLabelText(const SceneObject* object, std::string_view text) {
    if (object) SetText(object->GetBelow<Label>(), text);
}
Label* GetLabel(const Graphic* graphic) { return graphic ? graphic->Owner().GetBelow<Label>() : nullptr; }

void SetFillEnabled(const Slider* slider, bool isEnabled) {
    auto* fill = slider && slider->_fillArea ? slider->_fillArea->Get<Graphic>() : nullptr;
    if (fill) fill->SetEnabled(isEnabled);
}

void ActivateAllIf(std::span<const Handle<SceneObject>> objects, bool flag) {
    for (const Handle<SceneObject>& object : objects) ActivateIf(object.Get(), flag);
}

Vec2 WorldToCanvas(const Canvas& canvas, Vec3 worldPosition, const Camera& camera) {
    const Vec3 viewportPosition = camera.WorldToViewport(worldPosition);
    return Vec2{viewportPosition.x - 0.5f, viewportPosition.y - 0.5f} * canvas.Owner().Area.size;
}

} // namespace Brackwen::Client::UI::GuiHelper
