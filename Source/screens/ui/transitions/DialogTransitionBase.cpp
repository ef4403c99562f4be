#include "screens/ui/transitions/DialogTransitionBase.h"

#include "engine/ui/DescribeComponent.h"
#include "screens/ui/transitions/TransitionManager.h"

namespace Brackwen::Client {

QZ_COMPONENT(DialogTransitionBase, Component, HandleOpen, HandleClose, HandleHide, HandleReshow)

void DialogTransitionBase::Created() {
    _manager = Owner().GetAbove<TransitionManager>();
    if (_manager) _manager->RegisterChildTransition(*this, Owner().GetAbove<DialogTransitionOffsetter>());
}

void DialogTransitionBase::Destroyed() {
    if (_manager) _manager->UnregisterChildTransition(*this);
}

void DialogTransitionBase::Initialize() {
    if (std::exchange(_initialized, true)) return;
    OnInitialize();
    using enum TransitionState;
    const TransitionState panel = _manager ? _manager->CurrentTransitionState() : lifecycle_hidden;
    const bool isSeen = panel == lifecycle_revealing || panel == revealed || panel == stack_revealing;
    if (HandleOpen && !isSeen) HideImmediate(); // elements that are added to a visible panel stay visible
}

} // namespace Brackwen::Client
