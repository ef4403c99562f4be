#pragma once
// The testers' dialog. While it is open it answers the actions of DebugActions.h, each of which has a button.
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
