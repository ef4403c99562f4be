#pragma once
// Covers the game while a state loads. It is on its layer from the start, but inactive.
//
//     {"type": "LoadingScreenLogic", "CanvasGroup": ":CanvasGroup", "UnsupportedClientPopup": "Unsupported",
//      "RotatingChip": "Chip"}
//
// Loading states show and hide it (LoadingState.h); steps of the login drive its bar through the UIManager.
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
    Handle<SceneObject> RotatingChip;           // shows while the game waits

    void Show(const Ref<ILoadingState>& state) override;
    void Hide() override; // "loading_screen_hidden" is triggered when it begins to fade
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
    TweenId _chipWaits;
};

} // namespace Brackwen::Client
