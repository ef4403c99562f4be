#pragma once
// The debug dialog for testers. It has a button for each action in DebugActions.h, and handles the actions while it is
// open.
#include "core/events/Subscriber.h"
#include "features/ActionDialog.h"
#include "features/services/debug/DebugActions.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class DebugDialog final : public ActionDialog {
public:
    static void Describe(DescriptionOf<DebugDialog>& type);
    void Show() override;

protected:
    void ReleaseAll() override;

private:
    WeakRef<Container> _container;
    Ref<DebugTools> _tools;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
