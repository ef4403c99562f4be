#include "slots/controls/meters/ProgressBarController.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/strategies/AViewStrategy.h"

#include <cmath>

namespace ZodaDerira2 {

void ProgressBarController::Describe(DescriptionOf<ProgressBarController>& type) {
    using Self = ProgressBarController;
    type.Base<Component>();
    type.Constructor<>();
    type.Property("PercentProgress", &Self::Progress, &Self::SetProgressMeter);
    QZ_EACH(QZ_COMPONENT_METHOD, Setup, SetMeterScale, FlashMeter)
    type.Method("SetMeterWidth", &Self::SetMeterWidth, {"width"});
    type.Method("SetMeterColor", &Self::SetMeterColor, {"color"});
    type.Method("SetMeterFlashColor", &Self::SetMeterFlashColor, {"color"});
    type.Method("SetProgressMeter", &Self::SetProgressMeter, {"progress"});
    type.Method("TweenMeterProgress",
                [](const Ref<Self>& self, float endProgress, float seconds) {
                    return PendingRoutine::OwnedBy(*self, self->TweenMeterProgress(endProgress, seconds));
                },
                {"self", "endProgress", "seconds"});
}

void ProgressBarController::Setup() {
    _progress = 0;
    const auto find = [&](const char* path) {
        const SceneObject* part = Owner().Find(path);
        return part ? part->Get<Image>() : nullptr;
    };
    _background = find("ProgressBarBG");
    _highlight = find("ProgressHilite");
    _fill = find("ProgressFill/MainFill");
    _flash = find("ProgressFlash/MainFill");
    if (_flash) _flash->Owner().Parent()->SetActive(false);
    const Ref<Picture> picture = _background ? _background->GetPicture() : nullptr;
    _minWidth = picture ? picture->Size().x : 0;
    _width = _background ? std::max(_minWidth, _background->Owner().Place.size.x) : _minWidth;
}

void ProgressBarController::Tint(const Handle<Image>& part, Color color) {
    if (part) part->_color = color;
}
void ProgressBarController::SetWidth(const Handle<Image>& part, float width) {
    if (!part) return;
    part->SetEnabled(width > 0);
    if (width > 0) part->Owner().Place.size.x = width;
}

void ProgressBarController::SetMeterWidth(float width) {
    _width = std::max(width, _minWidth);
    SetWidth(_background, _width);
    SetWidth(_highlight, _width);
    if (_background && _highlight) _highlight->Owner().Place.size.y = _background->Owner().Place.size.y;
}

void ProgressBarController::SetProgressMeter(float progress) {
    _progress = std::clamp(progress, 0.0f, 1.0f);
    const float cap = _width > 0 ? _minWidth * 0.5f / _width : 0; // half the picture's width, as a share of the bar
    const float share = cap < 0.5f ? (_progress - cap) / (1 - 2 * cap) : _progress;
    const bool isFull = _progress > 1 - cap;
    const float width = _progress <= cap ? 0 : isFull ? _width : std::lerp(_minWidth, _width, share);
    SetWidth(_fill, isFull ? width + 1 : width); // the extra unit avoids a gap at the end
    SetWidth(_flash, width);
}

Routine ProgressBarController::TweenMeterProgress(float endProgress, float seconds) {
    const float start = _progress;
    for (float passed = 0; passed < seconds; passed += GetWorld().FrameSeconds()) {
        SetProgressMeter(std::lerp(start, endProgress, passed / seconds));
        co_await NextFrame();
    }
    SetProgressMeter(endProgress);
    co_await NextFrame();
}

} // namespace ZodaDerira2
