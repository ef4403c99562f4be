#include "features/loading/LoadingScreenLogic.h"

#include "engine/device/Device.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/layers/UILayer.h"

namespace Brackwen::Client {

static constexpr const char* cOpenAppStore = "open_app_store";

void LoadingScreenLogic::Describe(DescriptionOf<LoadingScreenLogic>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("CanvasGroup", &LoadingScreenLogic::CanvasGroup);
    type.Field("UnsupportedClientPopup", &LoadingScreenLogic::UnsupportedClientPopup);
    type.Field("RotatingChip", &LoadingScreenLogic::RotatingChip);
    type.Injects(&LoadingScreenLogic::_container, &LoadingScreenLogic::_dataProvidingService,
                 &LoadingScreenLogic::_actionRegistry);
}

void LoadingScreenLogic::Show(const Ref<ILoadingState>& state) {
    if (!_provider) {
        const auto intent = New<LoadingStateIntent>();
        intent->LoadingState = state;
        _provider = _container.Lock()->Create<LoadingScreenDataProvider>();
        _provider->Initialize(intent);
        _dataProvidingService->AddDataProvider(_provider);
        _actions.On(_actionRegistry, cOpenAppStore, this, &LoadingScreenLogic::OpenAppStore);
        if (auto* layer = Owner().GetAbove<UILayer>()) layer->RegisterActiveContent();
    }
    _provider->SetLoadingState(state);
    GetWorld().Animations.Stop(*CanvasGroup);
    CanvasGroup->Alpha = 1;
    CanvasGroup->BlocksTaps = true;
    Owner().SetActive(true);
    for (SmartBinderBase* binder : Owner().GetAllBelow<SmartBinderBase>()) binder->Rebind(); // to the new provider
}

void LoadingScreenLogic::Hide() {
    if (!_provider) return;
    _dataProvidingService->RemoveDataProvider(std::exchange(_provider, nullptr));
    if (auto* layer = Owner().GetAbove<UILayer>()) layer->UnregisterActiveContent();
    _actions.UnsubscribeAll();
    _actionRegistry->TryTriggerAction("loading_screen_hidden");
    CanvasGroup->BlocksTaps = false;
    Tween fade = Toward(*CanvasGroup, &CanvasGroup::Alpha, 0, 0.4f);
    fade.done = [screen = Handle<SceneObject>(&Owner())] { screen->SetActive(false); };
    GetWorld().Animations.Start(fade);
}

void LoadingScreenLogic::Destroyed() {
    if (_provider) _dataProvidingService->RemoveDataProvider(std::exchange(_provider, nullptr));
}

void LoadingScreenLogic::SetState(const std::string& state, std::span<const std::string> statusUpdates,
                                  std::span<const float> progressUpdates) {
    if (_provider) _provider->SetState(state, statusUpdates, progressUpdates);
}

std::function<void(float)> LoadingScreenLogic::ReleaseProgressBarToExternal() {
    return _provider ? _provider->ReleaseProgressBarToExternal() : nullptr;
}
std::function<void()> LoadingScreenLogic::ReleaseDisplayTextToExternal() {
    return _provider ? _provider->ReleaseDisplayTextToExternal() : nullptr;
}
void LoadingScreenLogic::ResumeProgressBar() {
    if (_provider) _provider->ResumeProgressBar();
}

void LoadingScreenLogic::SetRotateChipActive(bool isActive, float delay) {
    GetWorld().Animations.Stop(_chipDelay);
    if (delay <= 0) return RotatingChip->SetActive(isActive);
    _chipDelay = GetWorld().Animations.Start({.target = this,
                                              .seconds = delay,
                                              .isUnscaled = true,
                                              .step = [](float) {},
                                              .done = [this, isActive] { RotatingChip->SetActive(isActive); }});
}

void LoadingScreenLogic::OpenAppStore() {
    const auto address = _container.Lock()->Resolve<QzConfig>()->GetValue<std::string>("appStoreURL");
    if (!address.empty()) OpenInBrowser(address);
}

} // namespace Brackwen::Client
