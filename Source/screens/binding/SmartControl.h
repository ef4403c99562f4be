#pragma once
// A binder for elements that the player interacts with, such as buttons. It also sends an action.
//
//     class SliderControl final : public SmartControl<BoundedNumberModel> {…};
//     void SliderControl::OnSliderValueChanged(float newValue) { TriggerAction(Value(FloatParam{newValue})); }
//
//     {"type": "ButtonControl", "ActionName": "claim_bonus"}                    // triggers a named UI action
//     {"type": "ButtonControl", "ActionName": "pick", "DataKey": ".Id"}         // sends the action to the model
//
// A bound control is also notified when its action becomes available or unavailable.
#include "screens/binding/SmartBinder.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

class SmartControlBase : public SmartBinderBase {
public:
    static void Describe(DescriptionOf<SmartControlBase>& type);

    std::string ActionName;

    // Returns false if the action was sent to a model that didn't handle it. In a list of parameters, data keys are
    // replaced by the models that they refer to.
    bool TriggerAction(const Value& actionParam = {});
    bool TriggerAction(const ActionParams& actionParams);

    bool IsBound() const override { return SmartBinderBase::IsBound() || _context; }

protected:
    void Bind() override;
    void Unbind() override;

    virtual void OnActionContextChanged(const Ref<ActionContext>&) {}         // called after each change
    virtual void OnActionContextChangedDiffered(const Ref<ActionContext>&) {} // called at most once a frame

    Ref<UIActionRegistry> ActionRegistry;

private:
    bool TargetsModel() const { return !DataKey.Empty(); }
    Ref<ActionContext> FindContext();
    void UnsubscribeFromContext();

    Ref<ActionContext> _context;
};

template<class T> class SmartControl : public SmartControlBase {
public:
    static void Describe(DescriptionOf<SmartControl>& type) { type.template Base<SmartControlBase>(); }
    Ref<T> DataContext() const { return Model().template Cast<T>(); }

protected:
    const Type& WantedModelType() const override { return TypeOf<T>(); }
};

} // namespace Brackwen::Client
