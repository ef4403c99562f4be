#include "screens/binding/binders/LabelBinders.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "game/player/DefaultNames.h"
#include "runtime/text/Culture.h"
#include "runtime/text/Utf.h"

#include <cmath>
#include <numbers>

namespace Brackwen::Client {

QZ_COMPONENT(LabelSpriteBinder, SmartBinder<PrimitiveModel>)
QZ_COMPONENT(LabelColorBinder, SmartBinder<ColorModel>)

void NumberChangeAnimationBinder::Describe(DescriptionOf<NumberChangeAnimationBinder>& type) {
    using Self = NumberChangeAnimationBinder;
    type.Base<SmartBinder<PrimitiveModel>>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, increaseColor, decreaseColor, isStaticTextValue, label)
    type.Method("SetIgnorePrevious", &Self::SetIgnorePrevious);
}

void LabelBinder::Describe(DescriptionOf<LabelBinder>& type) {
    type.Base<SmartBinder<PrimitiveModel>>();
    type.Constructor<>();
    type.InjectsIfThere(&LabelBinder::_content);
}

void TruncatedTextBinder::Describe(DescriptionOf<TruncatedTextBinder>& type) {
    type.Base<SmartBinder<StringModel>>();
    type.Constructor<>();
    type.Field("Delimiter", &TruncatedTextBinder::Delimiter);
    type.Field("ReplacementText", &TruncatedTextBinder::ReplacementText);
    type.Field("MaxSegments", &TruncatedTextBinder::MaxSegments);
    type.InjectsIfThere(&TruncatedTextBinder::_content);
}

static void UpdateLabel(const SceneObject& object, const std::string& text) {
    auto* label = object.Get<Label>();
    if (label && label->_text != text) label->_text = text;
}

void LabelBinder::Apply() { UpdateLabel(Owner(), TranslateDefaultNames(DataContext()->AsString(), _content)); }

void LabelSpriteBinder::Apply() {
    std::string sprites;
    const std::string text = DataContext()->AsString();
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        DecodeUtf8(text, at);
        sprites += "<sprite=" + text.substr(start, at - start) + ">";
    }
    UpdateLabel(Owner(), sprites);
}

void LabelColorBinder::Apply() {
    if (auto* label = Owner().Get<Label>()) label->_color = DataContext()->Value();
}

std::string TruncatedTextBinder::Truncate(const std::string& source, const std::string& delimiter,
                                          const std::string& replacementText, int32_t segments) {
    size_t end = 0;
    for (int32_t i = 0; i < segments; ++i) {
        if (delimiter.empty()) {
            if (end >= source.size()) return source;
            DecodeUtf8(source, end);
        } else {
            end = source.find(delimiter, i == 0 ? 0 : end + delimiter.size());
            if (end == std::string::npos) return source;
        }
    }
    return end == source.size() ? source : source.substr(0, end) + replacementText;
}

void TruncatedTextBinder::Apply() {
    const std::string text = TranslateDefaultNames(DataContext()->Value(), _content);
    UpdateLabel(Owner(), Truncate(text, Delimiter, ReplacementText, MaxSegments));
}

void NumberChangeAnimationBinder::Created() {
    if (!label) return;
    label->SetEnabled(false);
    _startScale = label->Owner().Place.scale;
}

void NumberChangeAnimationBinder::Destroyed() {
    if (label) {
        GetWorld().Animations.Stop(*label);
        GetWorld().Animations.Stop(label->Owner());
    }
    SmartBinder::Destroyed();
}

void NumberChangeAnimationBinder::Apply() {
    const float value = DataContext()->AsFloat();
    if (!label || value == _previousValue) return;
    const float difference = value - std::exchange(_previousValue, value);
    if (std::exchange(_ignorePreviousValue, false)) return;

    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(*label);
    tweens.Complete(label->Owner()); // ends a running shake and restores the label's position
    label->Owner().Place.scale = _startScale;
    const bool isIncrease = difference > 0;
    label->_text = (isIncrease ? "+" : "") + TextOf(difference, {}, DeviceCulture());
    label->_color = isIncrease ? increaseColor : decreaseColor;
    label->SetEnabled(true);
    if (!isStaticTextValue) AnimateLabel(isIncrease);

    Tween fade = Toward(
        *label, [](Label& shown) -> float& { return shown._color.a; }, 0, isStaticTextValue ? 1.5f : 1.0f);
    fade.delay = isStaticTextValue ? 1.7f : 0.8f;
    fade.done = [shown = label] { shown->SetEnabled(false); };
    tweens.Start(fade);
}

void NumberChangeAnimationBinder::AnimateLabel(bool isIncrease) {
    constexpr float cSeconds = 0.6f, cSwings = 6, cPunch = 0.2f;
    SceneObject& object = label->Owner();
    if (!isIncrease) {
        GetWorld().Animations.Start(Shake(object, &Placement::position, {3, 3}, cSeconds));
        return;
    }
    GetWorld().Animations.Start(
        {.target = &object, .seconds = cSeconds, .ease = Ease::Linear, .step = [&object, scale = _startScale](float t) {
             const float swing = cPunch * (1 - t) * std::sin(t * cSwings * std::numbers::pi_v<float>);
             object.Place.scale = {scale.x + swing, scale.y + swing};
         }});
}

} // namespace Brackwen::Client
