#include "screens/binding/binders/FillBinders.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "screens/binding/binders/ComponentField.h"

namespace Brackwen::Client {

void FractionBinder::Describe(DescriptionOf<FractionBinder>& type) {
    type.Base<SmartBinder<PrimitiveModel>>();
    type.Field("OneMinus", &FractionBinder::OneMinus);
    type.Field("StartOffset", &FractionBinder::StartOffset);
    type.Field("EndOffset", &FractionBinder::EndOffset);
}
QZ_COMPONENT(ImageFillBinder, FractionBinder)
QZ_COMPONENT(CircleArcAngleBinder, FractionBinder)
QZ_COMPONENT(FillBinder, SmartBinder<BoundedNumberModel>, FillMax, Reverse, AnimateToValue, AnimateToDuration)
QZ_COMPONENT(SimpleFillBinder, SmartBinder<FloatModel>, FillMax, Reverse, AnimateToValue, AnimateToDuration)
QZ_COMPONENT(RectTransformCustomSizeBinder, SmartBinder<BoundedNumberModel>, FillMax, Reverse, AnimateToValue,
             AnimateToDuration, _target, _maxWidth, _maxHeight, _ignoreWidth, _ignoreHeight)

static Image* GetFilledImage(const SceneObject& object) {
    auto* image = object.Get<Image>();
    if (!image || image->_fill != Fill::All) return image;
    QzLogger::LogWarning(
        "UI", "Image bound to a FillBinder must always have the 'Filled' type, binding will not function. {0}",
        object.Name);
    return nullptr;
}

float FractionBinder::Fraction() const {
    const float value = DataContext()->AsFloat();
    return StartOffset + (OneMinus ? 1 - value : value) * (1 - EndOffset - StartOffset);
}

void ImageFillBinder::Apply() {
    if (Image* image = GetFilledImage(Owner())) image->_fillAmount = Fraction();
}
void CircleArcAngleBinder::Apply() { SetField(Owner(), "CircleGraphic", "arcAngle", Fraction()); }

float FractionOf(const BoundedNumberModel& model) {
    const float min = model.Min->AsFloat(), max = model.Max->AsFloat();
    return min < max ? (model.Current->AsFloat() - min) / (max - min) : 0;
}

template<class TModel> void FillBinderBase<TModel>::Apply() {
    if (Image* image = GetFilledImage(this->Owner()))
        this->ChangeAmount(Toward(*image, &Image::_fillAmount, this->AmountOf(GetFill()), this->AnimateToDuration));
}
template class FillBinderBase<BoundedNumberModel>;
template class FillBinderBase<FloatModel>;

void RectTransformCustomSizeBinder::Apply() {
    if (!_target) return;
    const float part = AmountOf(FractionOf(*DataContext()));
    const Vec2 size{_maxWidth * (_ignoreWidth ? 1 : part), _maxHeight * (_ignoreHeight ? 1 : part)};
    ChangeAmount(Toward(*_target, &Placement::size, size, AnimateToDuration));
}

} // namespace Brackwen::Client
