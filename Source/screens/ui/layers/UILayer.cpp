#include "screens/ui/layers/UILayer.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(UILayer, Component)

void UILayer::SetScrimProvider(BrackwenScrimProvider* provider) {
    _provider = provider;
    std::vector<ScrimTypeId> waiting;
    for (const auto& [kind, usage] : _scrims)
        if (usage.requesters > 0 && !usage.scrim) waiting.push_back(kind);
    for (const ScrimTypeId kind : waiting) FetchScrim(kind);
}

void UILayer::RegisterForScrim(ScrimTypeId kind) {
    if (kind == ScrimTypeId::None) return;
    ScrimUsage& usage = _scrims[kind];
    ++usage.requesters;
    if (!usage.scrim) FetchScrim(kind);
}

void UILayer::UnregisterForScrim(ScrimTypeId kind) {
    ScrimUsage* usage = _scrims.Find(kind);
    if (!usage || --usage->requesters > 0) return;
    usage->requesters = 0;
    if (usage->scrim) usage->scrim->Hide();
}

void UILayer::FetchScrim(ScrimTypeId kind) {
    BrackwenScrim* scrim = _provider ? _provider->FetchScrim(kind, Owner()) : nullptr;
    if (!scrim) return;
    _scrims[kind].scrim = scrim;
    scrim->AnimateOutComplete.Add(WeakDelegate(this, &UILayer::OnScrimAnimateOutComplete));
    scrim->Show();
}

// Scrims aren't reused after fading out. Panels that have requested a scrim in the meantime get a new one.
void UILayer::OnScrimAnimateOutComplete(BrackwenScrim& scrim) {
    ScrimUsage* usage = _scrims.Find(scrim.Kind);
    if (!usage || usage->scrim.Get() != &scrim) return;
    usage->scrim = nullptr;
    if (_provider) _provider->ReleaseScrim(scrim);
    if (usage->requesters > 0) FetchScrim(scrim.Kind);
}

} // namespace Brackwen::Client
