#pragma once
// Opens dialogs by the names of their templates. Each layer shows one dialog at a time and queues the others.
//
//     panels->Open<ReconnectDataProvider>(intent);            // its cDialog names the template and the layer
//     int32_t id = panels->ActivatePanel(room->AwardsDialogTemplate, UILayerId::LocalPopupLayer,
//                                        {{&TypeOf<AwardsDataProvider>(), intent}});
//     panels->DeactivatePanel(UILayerId::LocalPopupLayer, id);
//
// The template "RoomUnlock" is loaded from UI/RoomUnlock and must have a BrackwenStackedPanel. The dialog and its data
// providers are created anew each time the dialog is shown.
//
// Message boxes and tap tips are predefined and only need a single call:
//
//     panels->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "Sorry", "That room is full.", true);
//     panels->ActivateTapTip("powerup_3", tip);               // does nothing while another tip is held open
//     panels->TapTipDeactivated("powerup_3");
//
// See MessageBoxIntents.h for a message box with buttons.
#include "content/IProtoResolver.h"
#include "core/localization/LocalizedString.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"
#include "screens/ui/messages/MessageBoxIntents.h"
#include "screens/ui/panels/StackedPanelQueue.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Brackwen::Client {

class GenericMessageBox;
class IAssetLoader;
class IUITelemetry;
class QzAudioManager;

// Identifies a layer by its id or its name.
struct LayerRef {
    LayerRef(UILayerId id) : name(LayerName(id)) {}
    LayerRef(std::string name_) : name(std::move(name_)) {}
    LayerRef(const char* name_) : name(name_) {}
    std::string name;
};

class BrackwenStackPanelManager final : public Object {
public:
    static constexpr int32_t cNotOpened = INT32_MIN; // returned instead of an instance id if a dialog can't be opened
    using Options = std::vector<GenericMessageBoxOption>;

    static void Describe(DescriptionOf<BrackwenStackPanelManager>& type);

    void Initialize(SceneObject& uiRoot); // call once, after the layers have been registered
    void Update();                        // call once per frame

    // Opens the dialog, or queues it if it has to wait for its turn. Returns its instance id in both cases.
    int32_t ActivatePanel(const std::string& panelId, const LayerRef& layer,
                          std::vector<TypeAndIntent> dataProviders = {},
                          StackInsertPosition insertionPosition = StackInsertPosition::Active,
                          std::function<void(BrackwenStackedPanel&)> callback = nullptr,
                          bool loadPanelImmediate = true);
    // Opens the dialog whose template and layer are in `Provider::cDialog`.
    template<class Provider>
    int32_t Open(const Ref<IIntent>& intent = {}, StackInsertPosition insertionPosition = StackInsertPosition::Active,
                 std::function<void(BrackwenStackedPanel&)> callback = nullptr) {
        return ActivatePanel(Provider::cDialog.panelId, Provider::cDialog.layer, {{&TypeOf<Provider>(), intent}},
                             insertionPosition, std::move(callback));
    }
    // Closes the dialog, or removes it from its queue if it isn't shown. Returns false if there is no such dialog.
    bool DeactivatePanel(const LayerRef& layer, int32_t instanceId, bool instant = false);
    void DeactivateAllPanels();
    void DeactivateAllPanels(const LayerRef& layer);

    bool IsPanelActive(int32_t instanceId) const; // true if shown, interrupted, or queued as NextInLine or LastInLine
    bool IsPanelActive(const std::string& panelId) const;
    bool IsPanelDisplayed(int32_t instanceId) const;
    // Returns whether a dialog with such an intent is shown, is loading, or is waiting for another one to fade out.
    bool HasOpened(const std::function<bool(const Ref<IIntent>&)>& isIntent) const;
    bool HasAnyActivePanel() const;
    bool HasAnyActivePanelAtLayers(std::span<const UILayerId> layers) const;
    BrackwenStackedPanel* GetPanel(int32_t instanceId) const; // null if this dialog isn't shown
    BrackwenStackedPanel* GetPanel(const LayerRef& layer, int32_t instanceId) const;
    std::vector<BrackwenStackedPanel*> DisplayedPanels() const; // ordered by when their layers were first used
    BrackwenStackedPanel* TopLevelPanel() const;                // the first of DisplayedPanels()
    std::vector<std::string> LayerNames() const;                // layers on which dialogs have been opened

    void RegisterStackedPanelProvider(Ref<BrackwenStackedPanelProvider> provider);

    // Message boxes and tap tips, implemented in ReadyMadeDialogs.cpp.

    // If the template of message boxes isn't available, shows a plain box instead and returns cNotOpened. Throws
    // InvalidOperationException if there is no canvas either. `failure` is an error text that the box shows to testers.
    int32_t ActivateGenericMessageBox(const LayerRef& layer, const std::string& title, const std::string& message,
                                      bool showCloseButton,
                                      StackInsertPosition insertionPosition = StackInsertPosition::Active,
                                      Options options = {}, const std::string& failure = {},
                                      std::function<void(BrackwenStackedPanel&)> callback = nullptr);
    int32_t ActivateGenericMessageBox(const LayerRef& layer, const Ref<LocalizedString>& title,
                                      const Ref<LocalizedString>& message, bool showCloseButton,
                                      StackInsertPosition insertionPosition = StackInsertPosition::Active,
                                      Options options = {}) {
        return ActivateGenericMessageBox(layer, TextOf(title), TextOf(message), showCloseButton, insertionPosition,
                                         std::move(options));
    }
    // Asks the player for permission to be tracked. If the question can't be shown, runs the default option immediately
    // and returns -1.
    int32_t ActivateATTMessageBox(const std::string& title, const std::string& message, const std::string& message2,
                                  bool showCloseButton, const Options& options);
    void ActivateFailedCostMessage(const SpendableAndAmount& failedCost);
    void ActivateComingSoonMessage(); // for unfinished features

    void ActivateTapTip(const std::string& tapTipId, const Ref<IIntent>& tapTipData);
    void ActivateTapTipAutoHide(const std::string& tapTipId, const Ref<GenericTapTipAutoHideIntent>& tip);
    void ActivateTapTip(const std::string& tapTipId, const TypeAndIntent& data, const std::string& templateId);
    void TapTipDeactivated(const std::string& tapTipId); // closes the tip after a while, unless another one is open
    void CloseAllTapTips() { _closesTapTips = true; }    // takes effect in the next frame
    bool IsTapTipActive() const noexcept { return !_currentTapTipId.empty(); }

private:
    bool AnyQueue(const auto& predicate) const {
        return std::ranges::any_of(_queues, [&](const auto& entry) { return predicate(*entry.second); });
    }
    bool HasTemplate(const std::string& panelId) const;
    std::string ContentText(int32_t id) const;
    void CloseTapTipAfter(float seconds);
    void CloseTapTip(bool instant = false);
    GenericMessageBox* TopmostMessageBox() const;

    Handle<SceneObject> _uiRoot;
    Ref<UILayerManager> _layerManager;
    Ref<IDataProvidingService> _dataProvidingService;
    WeakRef<Container> _container;
    Ref<BrackwenStackedPanelProvider> _provider;
    Ref<IUITelemetry> _telemetryHelper;
    Dictionary<std::string, Ref<StackedPanelQueue>> _queues; // by layer name
    int32_t _nextPanelInstanceId = 0;

    Ref<IAssetLoader> _assetLoader;
    Ref<UIActionRegistry> _actionRegistry;
    Ref<IProtoResolver> _protoResolver;
    Ref<QzAudioManager> _audio;
    ActionSubscriber _actions;

    std::string _currentTapTipId;       // empty if no tip is held open, even if one is still visible
    int32_t _currentTapTipPanelId = -1; // instance id of the visible tip's panel
    bool _closesTapTips = false;
    ptrdiff_t _touches = 0; // number of fingers on the screen in the last frame
};

} // namespace Brackwen::Client
