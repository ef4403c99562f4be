#pragma once
// The root of the user interface. It is a component of the object that contains the layers, and available to every
// feature.
//
//     ui->Init();                                                    // once, when the client's services are available
//     ui->StackPanelManager->ActivatePanel("Settings", UILayerId::LocalPopupLayer);
//     ui->PanelManager->RequestPanelActivation(lobbyId, {"TopHud"});
//     ui->FadeOut(0), BuildCity(), ui->FadeIn(0.6f);
//
// Each frame, the UIManager delivers pending changes to the screen after all other updates. It passes the device's back
// button to the topmost panel that handles it, even if a panel below was opened later. Within that panel, the newest
// element that isn't covered handles the button. If nothing handles it, the player is asked whether to quit. The
// UIManager also tells players why their commands can't be executed.
#include "core/dataflow/ILoadingScreenManager.h"
#include "core/events/Subscriber.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenPanelManager.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "screens/ui/panels/PanelServices.h"
#include "screens/ui/root/ZidorRoundEvents.h"
#include "simulation/commands/IFailedPreconditionHandler.h"

namespace Brackwen::Sim {
class LootStore;
}
namespace Brackwen::Sim::Proto {
class ProtoResource;
}

namespace Brackwen::Client {

enum class LoadingMessages : int32_t;

class UIManager final : public Component,
                        public Dataflow::ILoadingScreenManager,
                        public IFailedPreconditionHandler,
                        public IRequirementFailureHandler {
public:
    static void Describe(DescriptionOf<UIManager>& type);

    Handle<Component> LoadingScreen; // must be an ILoadingScreenManager
    Handle<CanvasGroup> LightLoadingScreen, ScreenFade;
    Handle<BrackwenScrimProvider> ScrimProvider;
    Handle<SceneObject> FTUELayer;   // the parent of everything that tutorials show
    Handle<SceneObject> FTUEDisplay; // debug display for the authors of tutorials; inactive
    Handle<Camera> UICamera;

    Ref<UILayerManager> LayerManager;
    Ref<BrackwenPanelManager> PanelManager;
    Ref<BrackwenStackPanelManager> StackPanelManager;
    Ref<Client::UIActionRegistry> UIActionRegistry;
    Ref<IDataProvidingService> DataProvidingService;

    std::function<void()> Quit; // saves and exits the game

    void Init();
    void Reset(bool immediate) { PanelManager->Reset(immediate); }

    void Update() override;
    int32_t UpdateOrder() const override { return 1000; } // runs last, so that all changes appear in the same frame
    void Destroyed() override;

    bool LoadingScreenIsActive() const { return LayerManager->LoadingScreenIsActive(); }
    bool IsLoadingZidorGame() const noexcept { return _isLoadingZidorGame; }
    std::function<void(float)> ReleaseProgressBarToExternal() override;
    std::function<void()> ReleaseDisplayTextToExternal() override;
    void ResumeProgressBar() override;

    void ShowLightLoadingScreen(); // becomes visible after two seconds
    void HideLightLoadingScreen();
    void FadeOut(float duration); // 0: immediately
    void FadeIn(float duration);

    bool GoBack(); // acts like the back button; returns false if nothing handles it

    void CheckCollect(const LootStore* lootStore); // tells the player if some loot didn't fit into the storage
    void MessageStorageFull(std::span<const Ref<ProtoResource>> resources);
    Vec2 CalculateAverageTouchPosition() const; // in pixels; (0, 0) if no finger is down

    IRequirementFailureHandler& RequirementFailureHandler() override { return *this; }
    void OnFailedCost(const SpendableAndAmount& failedCost) override;
    void OnUserFacingFailure(const Text& title, const Text& message) override;
    void OnLoggingFailure(Utils::LoggingLevel logLevel, std::string_view logMessage) override;
    void OnRequirementUIAction(std::string_view uiAction) override;

private:
    void OnBackButton();
    Ref<IBackHandler> FindBackHandler() const;
    void AskToQuit();
    void Fade(float alpha, float duration);
    void OnShowBallLoading(LoadingMessages message);
    void OnRoundStart(const ZidorRoundStartEvent&) { _isLoadingZidorGame = false; }
    void OnRoundEnd(const ZidorRoundEndEvent&) { _isLoadingZidorGame = false; }
    void OnFailToStart(const FailToStartZidor&) { _isLoadingZidorGame = false; }

    Ref<IProtoResolver> _protoResolver;
    Ref<BrackwenPanelProvider> _panelProvider;
    Ref<BrackwenStackedPanelProvider> _stackedPanelProvider;
    Ref<BrackwenSceneProvider> _sceneProvider;
    Ref<IBackButtonGuard> _tutorial;

    Subscriber _subscriber;
    TweenId _showLightLoadingScreen;
    bool _isLoadingZidorGame = false, _faded = false;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
