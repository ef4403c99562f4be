#include "screens/binding/SmartControl.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

void SmartControlBase::Describe(DescriptionOf<SmartControlBase>& type) {
    type.Base<SmartBinderBase>();
    type.Field("ActionName", &SmartControlBase::ActionName);
    type.InjectsIfThere(&SmartControlBase::ActionRegistry);
}

bool SmartControlBase::TriggerAction(const Value& actionParam) {
    if (TargetsModel())
        return DataProviderService->HandleDataAction(DataKey.GetFullKey(), ActionName, ActionParams{actionParam});
    ActionRegistry->TriggerAction(ActionName, actionParam);
    return true;
}

bool SmartControlBase::TriggerAction(const ActionParams& actionParams) {
    if (TargetsModel()) return DataProviderService->HandleDataAction(DataKey.GetFullKey(), ActionName, actionParams);
    DataProviderService->HandleAction(*ActionRegistry, ActionName, actionParams);
    return true;
}

Ref<ActionContext> SmartControlBase::FindContext() {
    if (ActionName.find_first_not_of(" \t\r\n") == std::string::npos) return nullptr;
    if (!TargetsModel()) return ActionRegistry->GetActionContext(ActionName);
    if (!DataProviderService) return nullptr;
    return DataProviderService->TryGetActionContext(DataKey.GetFullKey(), ActionName);
}

void SmartControlBase::Bind() {
    UnsubscribeFromContext();
    SmartBinderBase::Bind();
    if (!ActionRegistry || (TargetsModel() && !Model())) return; // a missing model has already been logged
    _context = FindContext();
    if (!_context) {
        if (!ActionName.empty())
            QzLogger::LogWarning("SmartControl",
                                 "Failed to get ActionContext. Check DataProvidingConstant.Action defines. {0}",
                                 Owner().Name);
        return;
    }
    const Ref<ActionContext> context = _context;
    context->ContextChanged.Add(WeakDelegate(this, &SmartControlBase::OnActionContextChanged));
    context->ContextChangedDeferred.Add(WeakDelegate(this, &SmartControlBase::OnActionContextChangedDiffered));
    OnActionContextChanged(context);
    OnActionContextChangedDiffered(context);
}

void SmartControlBase::Unbind() {
    SmartBinderBase::Unbind();
    UnsubscribeFromContext();
}

void SmartControlBase::UnsubscribeFromContext() {
    const Ref<ActionContext> oldContext = std::exchange(_context, nullptr);
    if (!oldContext) return;
    oldContext->ContextChanged.Remove(WeakDelegate(this, &SmartControlBase::OnActionContextChanged));
    oldContext->ContextChangedDeferred.Remove(WeakDelegate(this, &SmartControlBase::OnActionContextChangedDiffered));
}

} // namespace Brackwen::Client
