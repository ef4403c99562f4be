#include "engine/device/Device.h"
#include "features/services/debug/DebugDialog.h"
#include "features/services/debug/DebugMenus.h"
#include "features/services/debug/FPSDisplay.h"
#include "screens/Feature.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

namespace {

class ErrorBoxActions final : public Object, public IErrorBoxActions {
public:
    explicit ErrorBoxActions(Container& services) : _services(RefTo(&services)) {}
    void SuppressPopups() override { _services.Lock()->Resolve<ExceptionManager>()->SetSuppressPopups(true); }
    void CopyToClipboard(const std::string& text) override { Engine::CopyToClipboard(text); }

private:
    const WeakRef<Container> _services;
};

} // namespace

Feature DebugFeature() {
    return {
        .Components = {&TypeOf<DebugDialog>(), &TypeOf<FPSDisplay>()},
        .Install =
            [](Container& services) {
                services.AddSingle<DebugMenus>([](Container& c) { return New<DebugMenus>(c); });
                services.AddSingle<IErrorBoxActions>(
                    [](Container& c) -> Ref<IErrorBoxActions> { return New<ErrorBoxActions>(c); });
            },
        .Start = [](Container& services, ClientSystems& systems) { systems.Register(services.Resolve<DebugMenus>()); }};
}

} // namespace Brackwen::Client
