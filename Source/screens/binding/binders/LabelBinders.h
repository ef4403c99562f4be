#pragma once
// Binders that show a value in the label on the same object.
//
//     {"type": "LabelBinder", "DataKey": "Hud.Coins"}
//     {"type": "TruncatedTextBinder", "DataKey": ".Title", "MaxSegments": 2, "ReplacementText": "…"}
//     {"type": "NumberChangeAnimationBinder", "DataKey": "Hud.Coins", "label": "Change:Label"}
//     {"target": "Coins:NumberChangeAnimationBinder", "method": "SetIgnorePrevious"}   // in a TapTipButton's "Pressed"
#include "content/IProtoResolver.h"
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/ColorModel.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Qz::Engine {
class Label;
}

namespace Brackwen::Client {

class LabelBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<LabelBinder>& type);

protected:
    void Apply() override;

private:
    Ref<IProtoResolver> _content; // may be null
};

// Shows each character as the sprite with that name. For example, "25" becomes <sprite=2><sprite=5>.
class LabelSpriteBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<LabelSpriteBinder>& type);

protected:
    void Apply() override;
};

class LabelColorBinder final : public SmartBinder<ColorModel> {
public:
    static void Describe(DescriptionOf<LabelColorBinder>& type);

protected:
    void Apply() override;
};

// Truncates the text after `MaxSegments` words, or characters if `Delimiter` is empty.
class TruncatedTextBinder final : public SmartBinder<StringModel> {
public:
    static void Describe(DescriptionOf<TruncatedTextBinder>& type);
    static std::string Truncate(const std::string& source, const std::string& delimiter,
                                const std::string& replacementText, int32_t segments);

    std::string Delimiter = " ";
    std::string ReplacementText; // replaces the rest of the text
    int32_t MaxSegments = 3;

protected:
    void Apply() override;

private:
    Ref<IProtoResolver> _content; // may be null
};

// Shows by how much a number has changed, such as "+5", in an animated label that fades out.
class NumberChangeAnimationBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<NumberChangeAnimationBinder>& type);

    Color increaseColor{0, 1, 0, 1}, decreaseColor{1, 0, 0, 1};
    bool isStaticTextValue = false; // if set, the label only fades out, and stays longer
    Handle<Label> label;

    void SetIgnorePrevious() { _ignorePreviousValue = true; } // the next change isn't shown

    void Created() override;
    void Destroyed() override;

protected:
    void OnDataContextSet() override { _previousValue = DataContext()->AsFloat(); }
    void Apply() override;

private:
    void AnimateLabel(bool isIncrease);

    float _previousValue = 0;
    bool _ignorePreviousValue = false;
    Vec2 _startScale{1, 1};
};

} // namespace Brackwen::Client
