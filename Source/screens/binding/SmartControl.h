#pragma once
// An element that the player uses: a binder that also sends an action.
//
//     class SliderControl final : public SmartControl<BoundedNumberModel> {…};
//     void SliderControl::OnSliderValueChanged(float newValue) { TriggerAction(Value(FloatParam{newValue})); }
//
//     {"type": "ButtonControl", "ActionName": "claim_bonus"}                    // a named action of the user interface
//     {"type": "ButtonControl", "ActionName": "pick", "DataKey": ".Id"}         // an action for the key's model
//
// While it is bound, it is also told whether the action can be used at the moment.
#include "screens/binding/SmartBinder.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

class SmartControlBase : public SmartBinderBase {
public:
    static void Describe(DescriptionOf<SmartControlBase>& type);

    std::string ActionName;

    // Returns false if the action was for a model and wasn't handled. Keys among several parameters are replaced by the
    // models to which they lead.
    bool TriggerAction(const Value& actionParam = {});
    bool TriggerAction(const ActionParams& actionParams);

    bool IsBound() const override { return SmartBinderBase::IsBound() || _context; }

protected:
    void Bind() override;
    void Unbind() override;

    virtual void OnActionContextChanged(const Ref<ActionContext>&) {}         // at each change
    virtual void OnActionContextChangedDiffered(const Ref<ActionContext>&) {} // once a frame at most

    Ref<UIActionRegistry> ActionRegistry;

private:
    bool IsForModel() const { return !DataKey.Empty(); }
    Ref<ActionContext> FindContext();
    void LeaveContext();

    Ref<ActionContext> _context;
};

template<class T> class SmartControl : public SmartControlBase {
public:
    static void Describe(DescriptionOf<SmartControl>& type) { type.template Base<SmartControlBase>(); }
    Ref<T> DataContext() const { return Model().template Cast<T>(); }

protected:
    const Type& WantedModel() const override { return TypeOf<T>(); }
};

} // namespace Brackwen::Client
