#include "loyalty/store/DemoTessorin.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "loyalty/elements/StoreButton.h"
#include "loyalty/store/ViewManager.h"

namespace Orvenna {

QZ_COMPONENT(DemoTessorin, Component, _accessTokenField, _storeTemplate)

static constexpr const char* cTokenKey = "DEMO_AccessTokenOverride";

void DemoTessorin::Created() {
    _accessTokenField->Changed.Add({this, &DemoTessorin::AccessTokenFieldEdited});
    OnPress(Owner(), StoreButtonKind::Select, {this, [](DemoTessorin& self) {
                                                   if (self.GetWorld().Routines.IsRunning(self._open)) return;
                                                   self._open = self.StartRoutine(self.ShowAwards());
                                               }});
}

void DemoTessorin::Update() {
    if (!Screen::Of(*this).Input.WentDown(Key::Back)) return;
    if (auto* store = Owner().GetBelow<AwardsStoreViewManager>()) store->BackButtonClicked();
}

void DemoTessorin::Use(TessorinSettings settings, StoreHost host) {
    _settings = std::move(settings);
    _settings.additionalHeaders.TryAdd("tessorinDemo", "DUF_Lvhlphc_Gbzd"); // identifies the demo to the service
    _host = std::move(host);
    const std::string kept = _host.credentials->GetText(cTokenKey);
    if (!kept.empty()) _settings.accessTokenOverride = kept;
    _accessTokenField->SetSilently(_settings.accessTokenOverride);
}

void DemoTessorin::AccessTokenFieldEdited(const std::string& token) {
    _host.credentials->SetText(cTokenKey, token);
    _settings.accessTokenOverride = token;
}

Routine DemoTessorin::ShowAwards() {
    const Ref<Tessorin> store = New<Tessorin>(_settings, _host, *_storeTemplate);
    const std::optional<AwardsViewState> last =
        co_await store->ShowAwards(_settings.accessTokenOverride, "", RefTo(&Owner()));
    if (last && last->View != AwardsView::None)
        QzLogger::LogWarning("Loyalty", "Need to relaunch the awards store to show view: {0} {1}", last->Name(),
                             last->ID);
}

} // namespace Orvenna
