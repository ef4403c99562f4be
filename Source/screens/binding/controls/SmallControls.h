#pragma once
// Small controls: buttons that increment or decrement a number, links in text, and actions named by a model.
//
//     {"type": "BoundedNumberButtonControl", "DataKey": "Stake", "IncrementButton": "More:Button",
//      "DecrementButton": "Less:Button"}
//     {"type": "ButtonControl", "Result": "Action"}, {"type": "ButtonActionOverrideBinder", "DataKey": ".Action"}
#include "engine/ui/Selectable.h"
#include "screens/binding/controls/ButtonControl.h"
#include "screens/binding/models/BoundedNumberModel.h"

namespace Brackwen::Client {

class BoundedNumberButtonControl final : public SmartControl<BoundedNumberModel> {
public:
    static void Describe(DescriptionOf<BoundedNumberButtonControl>& type);
    Handle<Button> IncrementButton, DecrementButton; // either may be null

    void Enabled() override;
    void Disabled() override;

private:
    void OnIncrement() { Step("Add"); }
    void OnDecrement() { Step("Subtract"); }
    void Step(const char* action) {
        if (const auto model = DataContext()) model->TryDefaultActionHandling(action, {});
    }

    const Core::WeakAction<> _onIncrement{this, &BoundedNumberButtonControl::OnIncrement},
        _onDecrement{this, &BoundedNumberButtonControl::OnDecrement};
};

// Opens links that the player taps in the Label on the same object. Other taps go to the element behind the label.
class DeepLinkControl final : public Component, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<DeepLinkControl>& type);
    void OnPointerClick(PointerEvent& event) override;

private:
    Ref<IDeepLinks> _deepLinkManager;
};

// Sets the ActionName of the ButtonControl on the same object, or its TransitionName if its Result isn't an action.
class ButtonActionOverrideBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<ButtonActionOverrideBinder>& type);
    std::string PrefixID;

protected:
    void Apply() override;
};

// Replaces the ActionName of a control, unless the control has none.
class ControlActionBinder final : public SmartBinder<StringModel> {
public:
    static void Describe(DescriptionOf<ControlActionBinder>& type);
    Handle<SmartControlBase> controlBinding; // default: the control on the binder's object

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
