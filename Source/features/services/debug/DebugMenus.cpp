#include "features/services/debug/DebugMenus.h"

#include "engine/ui/Screen.h"
#include "features/services/debug/DebugMenuDataProvider.h"
#include "features/services/debug/LogViewerDataProvider.h"
#include "game/EnvConfig.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/root/UIManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

void DebugMenus::DEBUG_ShowDebugDialog() const {
    BrackwenStackPanelManager& panels = *_services.Lock()->Resolve<UIManager>()->StackPanelManager;
    if (!panels.IsPanelActive("DebugDialog"))
        panels.ActivatePanel("DebugDialog", UILayerId::GlobalPopupLayer, {{&TypeOf<DebugMenuDataProvider>(), nullptr}});
}

void DebugMenus::DEBUG_ShowLogViewer() const {
    BrackwenStackPanelManager& panels = *_services.Lock()->Resolve<UIManager>()->StackPanelManager;
    if (!panels.IsPanelActive("LogViewerDialog"))
        panels.ActivatePanel("LogViewerDialog", UILayerId::GlobalPopupLayer,
                             {{&TypeOf<LogViewerDataProvider>(), nullptr}});
}

void DebugMenus::ToggleFPS() {
    if (_fps) return _fps->SetActive(!_fps->IsActiveSelf());
    const Ref<Container> services = _services.Lock();
    SceneObject& root = services->Resolve<UIManager>()->Owner();
    _fps = services->Resolve<IAssetLoader>()->Load<SceneObject>("/UI/Debug/FPSDisplay")->Instantiate(&root).Get();
}

void DebugMenus::Update(float) {
    const Ref<Container> services = _services.Lock();
    if (!services->Resolve<Sim::GlobalContexts::Env>()->Config.IsDebugEnv || !services->Has<UIManager>() ||
        !services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim())
        return;
    const Engine::Pointer& input = Engine::Screen::Of(*services->Resolve<UIManager>()).Input;
    if (!input.IsHeld(Engine::Key::Home)) return;
    if (input.WentDown(Engine::Key::Tab)) DEBUG_ShowDebugDialog();
    if (input.WentDown(Engine::Key::End)) DEBUG_ShowLogViewer();
}

} // namespace Brackwen::Client
