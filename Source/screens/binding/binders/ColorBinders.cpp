#include "screens/binding/binders/ColorBinders.h"

#include "engine/scene/MethodCall.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/ui/ColorUtils.h"

#include <cmath>

namespace Brackwen::Client {

using namespace UI::ColorUtils;

QZ_COMPONENT(ImageTintBinder, SmartBinder<ColorModel>)
QZ_COMPONENT(GraphicTintBinder, SmartBinder<ColorModel>)
QZ_COMPONENT(ImageOpacityBinder, SmartBinder<PrimitiveModel>)
QZ_COMPONENT(GrayScaleBinder, FlagBinder, Identifier)
QZ_COMPONENT(LogicalImageTintBinder, FlagBinder, Operation, ComparisonValue, TrueColor, FalseColor)
QZ_COMPONENT(LogicalComparisonImageTintBinder, FlagBinder, Operation, ComparisonValue, TrueColor, FalseColor)

void ImageTintBinder::Enabled() {
    if (IsBound()) Apply();
}
void ImageTintBinder::Apply() { SetColor(Owner().Get<Graphic>(), DataContext()->Value()); }

void GraphicTintBinder::Apply() {
    const Color& bytes = DataContext()->Value();
    const auto channel = [](float byte) { return std::trunc(std::clamp(byte, 0.0f, 255.0f)) / 255; };
    SetColor(Owner().Get<Graphic>(), {channel(bytes.r), channel(bytes.g), channel(bytes.b), channel(bytes.a)});
}

void ImageOpacityBinder::Apply() { SetAlpha(Owner().Get<Graphic>(), std::clamp(DataContext()->AsFloat(), 0.0f, 1.0f)); }

void GrayScaleBinder::Apply() { BroadcastMethod(Owner(), "SetGrayScale", {Value(IsTrue())}); }

static void Tint(const SceneObject& object, const Color& color) {
    if (auto* graphic = object.Get<Graphic>())
        SetColor(graphic, color);
    else
        SetAlpha(object.GetAbove<CanvasGroup>(), color.a);
}
void LogicalImageTintBinder::Apply() { Tint(Owner(), IsTrue() ? TrueColor : FalseColor); }
void LogicalComparisonImageTintBinder::Apply() { Tint(Owner(), IsTrue() ? TrueColor : FalseColor); }

bool LogicalComparisonImageTintBinder::EvaluateAsBool() const {
    if (!DataContext()) return false;
    const auto other = FindModel(ComparisonValue, TypeOf<PrimitiveModel>()).Cast<PrimitiveModel>();
    return other && Compare(DataContext()->AsInt(), Operation, other->AsInt(), *this);
}

} // namespace Brackwen::Client
