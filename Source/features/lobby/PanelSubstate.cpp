#include "features/lobby/PanelSubstate.h"

#include "core/hashing/FNVHasher.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

PanelSubstate::PanelSubstate(std::string_view name, std::vector<std::string> panels, const Ref<Container>& services,
                             const std::vector<TypeAndIntent>& providers)
    : _services(services), _ui(services->Resolve<UIManager>().Get()), _panelIds(std::move(panels)),
      _panels(New<BrackwenPanelGroup>(Hashing::HashingExt::FNVHash(name))) {
    services->Inject(*_panels);
    for (const std::string& panel : _panelIds) _panels->AddPanels({{panel}});
    for (const TypeAndIntent& provider : providers) _panels->AddDataProvider(*provider.type, provider.intent);
}

void PanelSubstate::Init(std::function<void()> initialized) {
    _panels->Show([self = WeakTo(this), initialized = std::move(initialized)] {
        if (const Ref<PanelSubstate> substate = self.Lock()) substate->SetPanelsActive(false);
        if (initialized) initialized();
    });
}

void PanelSubstate::Cleanup() {
    SetPanelsActive(true); // inactive panels can't fade out
    _panels->Hide();
}

void PanelSubstate::SetPanelsActive(bool isActive) const {
    for (const std::string& id : _panelIds)
        if (const BrackwenPanel* panel = _ui->PanelManager->GetPanel(id)) panel->Owner().SetActive(isActive);
}

void PanelSubstate::ShowPanels() const {
    SetPanelsActive(true);
    const auto audio = _services.Lock()->Resolve<QzAudioManager>();
    audio->SetAmbience("ui");
    audio->PostEvent("Play_ui_dialog_open");
}

void PanelSubstate::HidePanels() const {
    if (BrackwenPanel* panel = GetPanel()) panel->PopResourcesFromMetaHud();
    SetPanelsActive(false);
    _ui->StackPanelManager->DeactivateAllPanels();
    _services.Lock()->Resolve<QzAudioManager>()->PostEvent("Play_ui_dialog_close");
}

} // namespace Brackwen::Client
