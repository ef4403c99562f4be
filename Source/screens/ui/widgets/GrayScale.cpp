#include "screens/ui/widgets/GrayScale.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

void ChangeGrayScaleBase::Describe(DescriptionOf<ChangeGrayScaleBase>& type) {
    type.Base<Component>();
    type.Field("grayscale", &ChangeGrayScaleBase::grayscale);
    type.Field("activeOnStart", &ChangeGrayScaleBase::activeOnStart);
    type.Method("SetGrayScale", &ChangeGrayScaleBase::SetGrayScale, {"isGray"});
}
QZ_COMPONENT(TextChangeGrayScale, ChangeGrayScaleBase)
QZ_COMPONENT(TextHasMaterialChangeGrayScale, ChangeGrayScaleBase, fontGrayScaleStyle)
QZ_COMPONENT(SceneObjectChangeGrayScale, ChangeGrayScaleBase)
QZ_COMPONENT(ImageChangeGrayScale, ChangeGrayScaleBase)
QZ_COMPONENT(GradientChangeGrayScale, ChangeGrayScaleBase, grayColor, isCustomGray)
QZ_COMPONENT(ImageChangeColorGrayScale, ChangeGrayScaleBase, originalColor, grayStateColor, readOriginalColorFromImage)

static constexpr Color cGray{0.5f, 0.5f, 0.5f, 1};

void ChangeGrayScaleBase::SetGrayScale(bool isGray) {
    grayscale = isGray;
    if (isGray)
        EnableGrayScale();
    else
        DisableGrayScale();
}

void ChangeGrayScaleBase::Start() {
    if (activeOnStart) SetGrayScale(grayscale);
}

void TextChangeGrayScale::EnableGrayScale() {
    auto* label = Owner().Get<Label>();
    if (label && label->_color != cGray) _before = std::exchange(label->_color, cGray);
}

void TextChangeGrayScale::DisableGrayScale() {
    auto* label = Owner().Get<Label>();
    if (label && label->_color == cGray) label->_color = _before;
}

void TextHasMaterialChangeGrayScale::Created() {
    if (const auto* label = Owner().Get<Label>()) _before = label->_style;
}

void TextHasMaterialChangeGrayScale::Show(const std::optional<TextStyle>& style) {
    if (auto* label = Owner().Get<Label>(); label && style) label->_style = *style;
}

void GradientChangeGrayScale::Created() {
    if (const auto* image = Owner().Get<Image>()) {
        _top = image->_color;
        _bottom = image->_bottom;
    }
}

void GradientChangeGrayScale::EnableGrayScale() {
    const auto gray = [&](const Color& color) {
        const float light = 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
        return isCustomGray ? grayColor : Color{light, light, light, light};
    };
    if (auto* image = Owner().Get<Image>()) {
        image->_color = gray(_top);
        image->_bottom = gray(_bottom);
    }
}

void GradientChangeGrayScale::DisableGrayScale() {
    if (auto* image = Owner().Get<Image>()) {
        image->_color = _top;
        image->_bottom = _bottom;
    }
}

void ImageChangeColorGrayScale::Created() {
    const auto* image = Owner().Get<Image>();
    if (image && readOriginalColorFromImage) originalColor = image->_color;
}

void ImageChangeColorGrayScale::Show(const Color& color) {
    if (auto* image = Owner().Get<Image>()) image->_color = color;
}

} // namespace Brackwen::Client
