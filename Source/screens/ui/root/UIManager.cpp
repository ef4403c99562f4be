#include "screens/ui/root/UIManager.h"

#include "content/compiler/InterpolatedLocString.h"
#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/Screen.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/loot/providers/LootStore.h"
#include "game/resources/ProtoResource.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/layers/FillsScreen.h"
#include "screens/ui/widgets/PressedByBack.h"

#include <ranges>

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using Sim::ClientEventDomains::Presentation;

void UIManager::Describe(DescriptionOf<UIManager>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("LoadingScreen", &UIManager::LoadingScreen);
    type.Field("LightLoadingScreen", &UIManager::LightLoadingScreen);
    type.Field("ScreenFade", &UIManager::ScreenFade);
    type.Field("ScrimProvider", &UIManager::ScrimProvider);
    type.Field("FTUELayer", &UIManager::FTUELayer);
    type.Field("FTUEDisplay", &UIManager::FTUEDisplay);
    type.Field("UICamera", &UIManager::UICamera);
    type.Injects(&UIManager::LayerManager, &UIManager::PanelManager, &UIManager::StackPanelManager,
                 &UIManager::UIActionRegistry, &UIManager::DataProvidingService, &UIManager::_panelProvider,
                 &UIManager::_stackedPanelProvider, &UIManager::_sceneProvider)
        .InjectsIfThere(&UIManager::_protoResolver, &UIManager::_tutorial);
}

void UIManager::Init() {
    LayerManager->DefaultLayerId = LayerName(UILayerId::FullScreenOverlayLayer);
    LayerManager->SetScrimProvider(ScrimProvider.Get());
    LayerManager->LocateAndRegisterUILayers(Owner());

    const Ref<SceneObject> spare = New<SceneObject>(); // the parent of panels that aren't shown
    spare->Name = "Spare panels";
    spare->SetActive(false);
    spare->SetParent(&Owner(), 0);
    _panelProvider->SetInactiveParent(*spare);
    _stackedPanelProvider->SetInactiveParent(*spare);
    _sceneProvider->SetWorld(GetWorld());
    StackPanelManager->Initialize(Owner());

    _subscriber.SubscribeGlobal(Presentation(), {this, &UIManager::OnRoundStart});
    _subscriber.SubscribeGlobal(Presentation(), {this, &UIManager::OnRoundEnd});
    _subscriber.SubscribeGlobal(Presentation(), {this, &UIManager::OnFailToStart});
    _actions.On(UIActionRegistry, "show_ball_loading", this, &UIManager::OnShowBallLoading);
}

void UIManager::Destroyed() {
    _subscriber.UnsubscribeAll();
    _actions.UnsubscribeAll();
}

void UIManager::OnShowBallLoading(LoadingMessages message) {
    if (message == LoadingMessages::Waiting_For_Players) _isLoadingZidorGame = true;
}

// Hides the layers below a dialog that fills the screen. Otherwise, ribbons and round buttons of other dialogs would
// stick out from behind it. Layers without a canvas group, such as the HUD's, are always drawn.
static void HideCoveredLayers(const SceneObject& root) {
    bool isCovered = false;
    for (const auto& layer : root.Children() | std::views::reverse) {
        auto* const group = layer->Get<CanvasGroup>();
        if (!group || !layer->Get<UILayer>()) continue;
        group->Alpha = isCovered ? 0 : 1;
        for (const auto& child : layer->Children()) {
            const auto* panel = child->Get<PanelBase>();
            isCovered |= panel && child->Get<FillsScreen>() && panel->State() == TransitionState::revealed;
        }
    }
}

void UIManager::Update() {
    StackPanelManager->Update();
    UIActionRegistry->Update();
    DataProvidingService->Update();
    const Screen* screen = Screen::Find(Owner());
    if (screen && screen->Input.WentDown(Key::Back)) OnBackButton();
    HideCoveredLayers(Owner());
}

void UIManager::OnBackButton() {
    if (_tutorial && !_tutorial->AllowHardwareBackButton()) return;
    if (_isLoadingZidorGame) {
        QzLogger::LogWarning("UIManager",
                             "Back button tapping while loading to the bingo game, this action has been discarded");
        return;
    }
    if (!Screen::Of(*this).Input.IsEnabled()) return;
    // Back is ignored unless the loading screen has a button of its own. It closes a message above that screen first.
    if (LoadingScreenIsActive()) {
        const UILayer* layer = LayerManager->GetUILayer(LayerName(UILayerId::LoadingScreenLayer));
        if (!layer->Owner().GetBelow<PressedByBack>(Among::Active)) return;
    }
    if (!GoBack()) AskToQuit();
}

bool UIManager::GoBack() {
    const Ref<IBackHandler> handler = FindBackHandler();
    if (handler) handler->OnBackButtonPressed();
    return static_cast<bool>(handler);
}

// Returns the back handler of the topmost panel. Panels are ordered by layer, and within a layer by drawing order. If a
// panel has several handlers, the newest one that isn't covered is returned, or a covered one if there is no other.
// Handlers that aren't on a layer, or are on a canvas above all layers, belong to the panel that was topmost when they
// were added.
Ref<IBackHandler> UIManager::FindBackHandler() const {
    const auto dialogs = Owner().GetAllBelow<BrackwenStackedPanel>(Among::Active);
    const auto findPanel = [&](const Ref<IBackHandler>& handler) -> const PanelBase* {
        if (const auto component = handler.As<Component>()) {
            const SceneObject& object = component->Owner();
            return object.GetAbove<Engine::Canvas>() == Owner().GetAbove<Engine::Canvas>()
                       ? object.GetAbove<PanelBase>()
                       : nullptr;
        }
        for (const BrackwenStackedPanel* dialog : dialogs)
            for (const auto& provider : dialog->DataProviders)
                if (provider.As<IBackHandler>() == handler) return dialog;
        return nullptr;
    };
    Ref<IBackHandler> found;
    std::pair<size_t, size_t> height; // index of the layer; index of the panel on it
    for (const auto& [key, each] : DataProvidingService->GetActiveBackHandlers()) {
        const Ref<IBackHandler> handler = each.Lock();
        const PanelBase* panel = findPanel(handler);
        const UILayer* layer = panel ? panel->ContainingLayer() : nullptr;
        const auto panelHeight = layer ? std::pair(layer->Owner().Index(), panel->Owner().Index()) : height;
        if (panelHeight < height || (found && panelHeight == height && handler->IsCovered())) continue;
        found = handler;
        height = panelHeight;
    }
    return found;
}

void UIManager::AskToQuit() {
    const auto title = _protoResolver->GetByID<InterpolatedLocString>(Strings::SessionExitRequestedTitle)->Evaluate();
    const auto body = _protoResolver->GetByID<InterpolatedLocString>(Strings::SessionExitRequestedBody)->Evaluate();
    QzLogger::LogDebug("UIManager", "Show GenericMessageBox on back button. Message: {0}", TextOf(body));
    StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, title, body, true,
                                                 StackInsertPosition::Active,
                                                 {{.ButtonText = TextOf(LocalizedString::CreateFromRaw("Yes")),
                                                   .ButtonCallback = Quit,
                                                   .IsDefaultAction = true}});
}

static Dataflow::ILoadingScreenManager* AsManager(const Handle<Component>& screen) {
    return dynamic_cast<Dataflow::ILoadingScreenManager*>(screen.Get());
}
std::function<void(float)> UIManager::ReleaseProgressBarToExternal() {
    auto* screen = AsManager(LoadingScreen);
    return screen ? screen->ReleaseProgressBarToExternal() : nullptr;
}
std::function<void()> UIManager::ReleaseDisplayTextToExternal() {
    auto* screen = AsManager(LoadingScreen);
    return screen ? screen->ReleaseDisplayTextToExternal() : nullptr;
}
void UIManager::ResumeProgressBar() {
    if (auto* screen = AsManager(LoadingScreen)) screen->ResumeProgressBar();
}

void UIManager::ShowLightLoadingScreen() {
    if (!LightLoadingScreen) return;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_showLightLoadingScreen); // fade-outs aren't stopped, because they would leave the screen half visible
    _showLightLoadingScreen = tweens.Start({.target = LightLoadingScreen.Get(),
                                            .seconds = 0.4f,
                                            .delay = 2,
                                            .step = [group = LightLoadingScreen](float t) {
                                                group->Alpha = t;
                                                if (!group->Owner().IsActiveSelf()) group->Owner().SetActive(true);
                                            }});
}

void UIManager::HideLightLoadingScreen() {
    if (!LightLoadingScreen) return;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_showLightLoadingScreen);
    Tween fade = Toward(*LightLoadingScreen, &CanvasGroup::Alpha, 0, 0.1f);
    fade.done = [group = LightLoadingScreen] { group->Owner().SetActive(false); };
    tweens.Start(fade);
}

void UIManager::FadeOut(float duration) {
    if (!std::exchange(_faded, true)) Fade(1, duration);
}
void UIManager::FadeIn(float duration) {
    if (std::exchange(_faded, false)) Fade(0, duration);
}

void UIManager::Fade(float alpha, float duration) {
    if (!ScreenFade) return;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(*ScreenFade);
    ScreenFade->Owner().SetActive(true);
    const auto end = [cover = ScreenFade, alpha] {
        cover->Alpha = alpha;
        cover->Owner().SetActive(alpha > 0);
    };
    if (duration <= 0) return end();
    Tween fade = Toward(*ScreenFade, &CanvasGroup::Alpha, alpha, duration);
    fade.ease = Ease::Linear;
    fade.done = end;
    tweens.Start(fade);
}

void UIManager::CheckCollect(const LootStore* lootStore) {
    if (!lootStore) return;
    std::vector<Ref<ProtoResource>> full;
    for (const LootKey& key : lootStore->LastUnclaimedLoot())
        if (const auto resource = key.Proto.Proto().As<ProtoResource>()) full.push_back(resource);
    MessageStorageFull(full);
}

void UIManager::MessageStorageFull(std::span<const Ref<ProtoResource>> resources) {
    const auto text = [&](int32_t id) { return _protoResolver->GetByID<InterpolatedLocString>(id)->Evaluate(); };
    Ref<LocalizedString> message;
    if (resources.size() == 1)
        message = resources[0]->ResourceFullMessage;
    else if (resources.size() == 2)
        message = text(Strings::TwoResourcesFull)->Format(resources[0]->FriendlyName, resources[1]->FriendlyName);
    else if (!resources.empty())
        message = text(Strings::ResourcesFull);
    if (message)
        StackPanelManager->ActivateGenericMessageBox(UILayerId::LocalPopupLayer3, text(Strings::StorageFull), message,
                                                     true);
}

Vec2 UIManager::CalculateAverageTouchPosition() const {
    Vec2 sum;
    float count = 0;
    for (const PointerEvent& finger : Screen::Of(*this).Input.Fingers())
        if (finger.isDown && finger.finger >= 0) {
            sum = sum + finger.position;
            ++count;
        }
    return count > 0 ? sum * (1 / count) : sum;
}

void UIManager::OnFailedCost(const SpendableAndAmount& failedCost) {
    StackPanelManager->ActivateFailedCostMessage(failedCost);
}

void UIManager::OnUserFacingFailure(const Text& title, const Text& message) {
    StackPanelManager->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, title, message, false, StackInsertPosition::Active,
        {{.ButtonText = TextOf(LocalizedString::CreateFromRaw("Ok")), .IsDefaultAction = true}});
}

void UIManager::OnLoggingFailure(Utils::LoggingLevel logLevel, std::string_view logMessage) {
    QzLogger::Log("UIManager", logLevel, "Log Requirement failure: {0}", logMessage);
}

void UIManager::OnRequirementUIAction(std::string_view uiAction) {
    UIActionRegistry->TryTriggerAction(std::string(uiAction));
}

} // namespace Brackwen::Client
