#pragma once
// A progress bar whose rounded ends keep their shape, because the filled part is never narrower than its picture.
//
//     {"type": "ProgressBarController"}      // with "ProgressBarBG", "ProgressHilite", "ProgressFill/MainFill", "ProgressFlash/MainFill"
//
//     bar.SetMeterWidth(400);
//     bar.SetProgressMeter(0.5f);
//     co_await bar.TweenMeterProgress(1, 0.6f);
#include "engine/ui/Image.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ProgressBarController final : public Component {
public:
    static void Describe(DescriptionOf<ProgressBarController>& type);
    void Created() override { Setup(); }
    void Setup(); // finds the parts of the bar, and resets the progress

    void SetMeterWidth(float width);
    void SetMeterScale(const Vec2& scale) { Owner().Place.scale = scale; }
    void FlashMeter(int32_t, float) {} // parameters: number of flashes, seconds; has no effect
    void SetMeterColor(Color color) { Tint(_fill, color); }
    void SetMeterFlashColor(Color color) { Tint(_flash, color); }
    void SetProgressMeter(float progress); // 0 to 1
    float Progress() const noexcept { return _progress; }
    Routine TweenMeterProgress(float endProgress, float seconds);

private:
    static void Tint(const Handle<Image>& part, Color color);
    static void SetWidth(const Handle<Image>& part, float width); // hides the part if `width` is 0

    Handle<Image> _background, _highlight, _fill, _flash;
    float _minWidth = 0, _width = 0, _progress = 0;
};

} // namespace ZodaDerira2
