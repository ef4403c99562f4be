#pragma once
// Opens the testers' dialogs. Three fingers, or Home and Tab together, open the tools, from which a button leads to the
// log. Home and End open the log. This only works if the server says that the environment is one for tests.
#include "content/Names.h"
#include "core/injection/Container.h"
#include "screens/frame/ClientSystemManager.h"

namespace Brackwen::Client {

class DebugMenus final : public Object, public DeferredClient::IClientSystem, public DeferredClient::IPerFrameUpdate {
public:
    explicit DebugMenus(Container& services) : _services(RefTo(&services)) {}

    void DEBUG_ShowDebugDialog() const; // once, however often it is called
    void DEBUG_ShowLogViewer() const;   // the same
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
