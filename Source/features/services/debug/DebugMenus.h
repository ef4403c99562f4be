#pragma once
// Opens the debug dialog and the log viewer. Touching the screen with three fingers or pressing Home+Tab opens the
// debug dialog. It has a button for the log viewer. Home+End opens the log viewer directly. The shortcuts only work if
// the server reports a test environment.
#include "content/Names.h"
#include "core/injection/Container.h"
#include "screens/frame/ClientSystemManager.h"

namespace Brackwen::Client {

class DebugMenus final : public Object, public DeferredClient::IClientSystem, public DeferredClient::IPerFrameUpdate {
public:
    explicit DebugMenus(Container& services) : _services(RefTo(&services)) {}

    void DEBUG_ShowDebugDialog(); // does nothing if the dialog is already open
    void DEBUG_ShowLogViewer();   // does nothing if the viewer is already open
    void ToggleFPS() const;

    void RunOnceInitialization() override {}
    void Initialize() override {}
    void Shutdown(bool) override {}
    int32_t Priority() const override { return 0; }
    void Update(float) override;

private:
    const WeakRef<Container> _services;
    int32_t _debugDialog = -1, _logViewer = -1; // instance ids of the dialogs that were opened last
};

} // namespace Brackwen::Client
