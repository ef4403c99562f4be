#pragma once
// Opens the testers' dialogs. Three fingers on the screen, or Home+Tab, open the tools, where a button opens the log.
// Home+End opens the log directly. This only works if the server says that the environment is one for tests.
#include "content/Names.h"
#include "core/injection/Container.h"
#include "screens/frame/ClientSystemManager.h"

namespace Brackwen::Client {

class DebugMenus final : public Object, public DeferredClient::IClientSystem, public DeferredClient::IPerFrameUpdate {
public:
    explicit DebugMenus(Container& services) : _services(RefTo(&services)) {}

    void DEBUG_ShowDebugDialog() const; // does nothing if the dialog is open already
    void DEBUG_ShowLogViewer() const;   // does nothing if the viewer is open already
    void ToggleFPS() const;

    void RunOnceInitialization() override {}
    void Initialize() override {}
    void Shutdown(bool) override {}
    int32_t Priority() const override { return 0; }
    void Update(float) override;

private:
    const WeakRef<Container> _services;
};

} // namespace Brackwen::Client
