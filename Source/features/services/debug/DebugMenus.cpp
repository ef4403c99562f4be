#include "features/services/debug/DebugMenus.h"

#include "engine/ui/Screen.h"
#include "features/services/debug/DebugMenuDataProvider.h"
#include "features/services/debug/LogViewerDataProvider.h"
#include "game/EnvConfig.h"
#include "screens/ui/root/UIManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

// Opens the dialog, unless it is already open or a message has temporarily replaced it. `id` is the instance id of the
// dialog that was opened last.
template<class Provider> static void OpenOnce(Container& services, int32_t& id) {
    BrackwenStackPanelManager& panels = *services.Resolve<UIManager>()->StackPanelManager;
    if (panels.IsPanelActive(id)) return;
    panels.DeactivatePanel(Provider::cDialog.layer, id); // it may still be waiting for another dialog to close
    id = panels.Open<Provider>();
}

void DebugMenus::DEBUG_ShowDebugDialog() { OpenOnce<DebugMenuDataProvider>(*_services.Lock(), _debugDialog); }
void DebugMenus::DEBUG_ShowLogViewer() { OpenOnce<LogViewerDataProvider>(*_services.Lock(), _logViewer); }

void DebugMenus::ToggleFPS() const {
    SceneObject* const display = _services.Lock()->Resolve<UIManager>()->Owner().Find("CheatLayer/FPSDisplay");
    if (display) display->SetActive(!display->IsActiveSelf());
}

void DebugMenus::Update(float) {
    const Ref<Container> services = _services.Lock();
    if (!services->Resolve<Sim::GlobalContexts::Env>()->Config.IsDebugEnv || !services->Has<UIManager>() ||
        !services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim())
        return;
    const Engine::Pointer& input = Engine::Screen::Of(*services->Resolve<UIManager>()).Input;
    if (std::ranges::count_if(input.Fingers(), &Engine::PointerEvent::isDown) >= 3) DEBUG_ShowDebugDialog();
    if (!input.IsHeld(Engine::Key::Home)) return;
    if (input.WentDown(Engine::Key::Tab)) DEBUG_ShowDebugDialog();
    if (input.WentDown(Engine::Key::End)) DEBUG_ShowLogViewer();
}

} // namespace Brackwen::Client
