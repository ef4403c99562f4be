#include "features/services/debug/DebugMenus.h"

#include "engine/ui/Screen.h"
#include "features/services/debug/DebugMenuDataProvider.h"
#include "features/services/debug/LogViewerDataProvider.h"
#include "game/EnvConfig.h"
#include "screens/ui/root/UIManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

void DebugMenus::DEBUG_ShowDebugDialog() const {
    BrackwenStackPanelManager& panels = *_services.Lock()->Resolve<UIManager>()->StackPanelManager;
    if (!panels.IsPanelActive("DebugDialog")) panels.Open<DebugMenuDataProvider>();
}

void DebugMenus::DEBUG_ShowLogViewer() const {
    BrackwenStackPanelManager& panels = *_services.Lock()->Resolve<UIManager>()->StackPanelManager;
    if (!panels.IsPanelActive("LogViewerDialog")) panels.Open<LogViewerDataProvider>();
}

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
