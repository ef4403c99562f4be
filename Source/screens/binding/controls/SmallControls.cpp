#include "screens/binding/controls/SmallControls.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "screens/binding/BinderServices.h"

namespace Brackwen::Client {

QZ_COMPONENT(BoundedNumberButtonControl, SmartControl<BoundedNumberModel>, IncrementButton, DecrementButton)
QZ_COMPONENT(ButtonActionOverrideBinder, SmartBinder<PrimitiveModel>, PrefixID)
QZ_COMPONENT(ControlActionBinder, SmartBinder<StringModel>, controlBinding)
void DeepLinkControl::Describe(DescriptionOf<DeepLinkControl>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.InjectsIfThere(&DeepLinkControl::_deepLinkManager);
}

void BoundedNumberButtonControl::Enabled() {
    if (IncrementButton) IncrementButton->Clicked.Add(_onIncrement);
    if (DecrementButton) DecrementButton->Clicked.Add(_onDecrement);
}
void BoundedNumberButtonControl::Disabled() {
    if (IncrementButton) IncrementButton->Clicked.Remove(_onIncrement);
    if (DecrementButton) DecrementButton->Clicked.Remove(_onDecrement);
}

// Returns the text of the first link with that id.
static std::string TextOfLink(const Label& label, const std::string& id) {
    const RichText text = RichText::Parse(label._text);
    const auto link = std::ranges::find(text.links, id) - text.links.begin();
    std::string found;
    for (const TextSpan& span : text.spans)
        if (span.link == link) found += span.text;
    return found;
}

void DeepLinkControl::OnPointerClick(PointerEvent& event) {
    auto* label = Owner().Get<Label>();
    if (const std::string* link = label ? label->LinkAt(event.position) : nullptr) {
        const std::string id = *link;
        if (_deepLinkManager) _deepLinkManager->OpenLink(id, {{"text", TextOfLink(*label, id)}});
    } else if (SceneObject* behind = FindHandler<IPointerClickHandler>(Owner().Parent())) {
        NotifyHandlers(*behind, &IPointerClickHandler::OnPointerClick, event);
    }
}

void ButtonActionOverrideBinder::Apply() {
    auto* button = Owner().Get<ButtonControl>();
    if (!button) return;
    using Result = ButtonControl::ButtonResult;
    const bool hasAction = button->Result == Result::Action || button->Result == Result::DataAction;
    std::string& target = hasAction ? button->ActionName : button->TransitionName;
    const std::string name = PrefixID + DataContext()->AsString();
    if (target == name) return;
    target = name;
    if (hasAction) button->Rebind();
}

void ControlActionBinder::Apply() {
    auto* control = controlBinding ? controlBinding.Get() : Owner().Get<SmartControlBase>();
    const std::string name = DataContext()->Value();
    if (!control || name.empty() || control->ActionName.empty() || control->ActionName == name) return;
    control->ActionName = name;
    control->Rebind();
}

} // namespace Brackwen::Client
