#pragma once
// The loading screen. It covers the game while a state loads. Its object always exists on its layer, but is inactive
// while nothing loads.
//
//     {"type": "LoadingScreenLogic", "CanvasGroup": ":CanvasGroup", "UnsupportedClientPopup": "Unsupported",
//      "RotatingChip": "Chip"}
//
// Loading states show and hide the screen (LoadingState.h). The steps of the login control its progress bar through the
// UIManager.
#include "core/dataflow/ILoadingScreenManager.h"
#include "core/injection/Container.h"
#include "engine/ui/Canvas.h"
#include "features/loading/LoadingScreenDataProvider.h"
#include "screens/binding/SmartBinder.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class LoadingScreenLogic final : public Component, public ILoadingScreen, public Dataflow::ILoadingScreenManager {
public:
    static void Describe(DescriptionOf<LoadingScreenLogic>& type);

    Handle<Engine::CanvasGroup> CanvasGroup;
    Handle<SceneObject> UnsupportedClientPopup; // has a button with the action "open_app_store"
    Handle<SceneObject> RotatingChip;           // shown while the game is waiting

    void Show(const Ref<ILoadingState>& state) override;
    void Hide() override; // fades out; "loading_screen_hidden" is triggered at the start of the fade
    void ShowUnsupportedClientPopup() override { UnsupportedClientPopup->SetActive(true); }

    void SetState(const std::string& state, std::span<const std::string> statusUpdates,
                  std::span<const float> progressUpdates);
    std::function<void(float)> ReleaseProgressBarToExternal() override;
    std::function<void()> ReleaseDisplayTextToExternal() override;
    void ResumeProgressBar() override;

    void SetRotateChipActive(bool isActive, float delay) override;

    void Destroyed() override;

private:
    void OpenAppStore();

    WeakRef<Container> _container;
    Ref<IDataProvidingService> _dataProvidingService;
    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
    Ref<LoadingScreenDataProvider> _provider; // set while the screen is shown
    TweenId _chipDelay;
};

} // namespace Brackwen::Client
