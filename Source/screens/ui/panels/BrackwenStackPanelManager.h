#pragma once
// Opens dialogs (StackedPanelManager.h), and the ready-made ones with a single call: message boxes and tap tips.
//
//     panels->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "Sorry", "That room is full.", true);
//     panels->ActivateTapTip("powerup_3", tip);               // nothing if one is open already
//     panels->TapTipDeactivated("powerup_3");
//
// MessageBoxIntents.h shows one with buttons.
#include "content/IProtoResolver.h"
#include "core/localization/LocalizedString.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/messages/MessageBoxIntents.h"
#include "screens/ui/panels/StackedPanelManager.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Brackwen::Client {

class GenericMessageBox;
class IAssetLoader;
class QzAudioManager;

class BrackwenStackPanelManager final : public StackedPanelManager {
public:
    using Options = std::vector<GenericMessageBoxOption>;

    static void Describe(DescriptionOf<BrackwenStackPanelManager>& type);

    void Initialize(SceneObject& uiRoot); // once, when the layers are known
    void Update();                        // once a frame

    // Gives cNotOpened if only a plain box could be shown. InvalidOperationException if there is no place even for
    // that. For testers the box can also show the failure that it is about.
    int32_t ActivateGenericMessageBox(const LayerRef& layer, const std::string& title, const std::string& message,
                                      bool showCloseButton,
                                      StackInsertPosition insertionPosition = StackInsertPosition::Active,
                                      Options options = {}, const std::string& failure = {});
    int32_t ActivateGenericMessageBox(const LayerRef& layer, const Ref<LocalizedString>& title,
                                      const Ref<LocalizedString>& message, bool showCloseButton,
                                      StackInsertPosition insertionPosition = StackInsertPosition::Active,
                                      Options options = {}) {
        return ActivateGenericMessageBox(layer, TextOf(title), TextOf(message), showCloseButton, insertionPosition,
                                         std::move(options));
    }
    // Asks whether the player may be tracked. If it can't be shown, the default option runs at once, and it gives -1.
    int32_t ActivateATTMessageBox(const std::string& title, const std::string& message, const std::string& message2,
                                  bool showCloseButton, const Options& options);
    void ActivateFailedCostMessage(const SpendableAndAmount& failedCost);

    void ActivateTapTip(const std::string& tapTipId, const Ref<IIntent>& tapTipData);
    void ActivateTapTipAutoHide(const std::string& tapTipId, const Ref<GenericTapTipAutoHideIntent>& tip);
    void ActivateTapTip(const std::string& tapTipId, const TypeAndIntent& data, const std::string& templateId);
    void TapTipDeactivated(const std::string& tapTipId); // nothing if another one is open
    void CloseAllTapTips() { _closesTapTips = true; }    // in the next frame
    bool IsTapTipActive() const noexcept { return !_currentTapTipId.empty(); }

private:
    bool HasTemplate(const std::string& panelId) const;
    std::string ContentText(int32_t id) const;
    void CloseTapTip();
    GenericMessageBox* TopmostMessageBox() const;

    Handle<SceneObject> _uiRoot;
    Ref<IAssetLoader> _assetLoader;
    Ref<IUIActionRegistry> _actionRegistry;
    Ref<IProtoResolver> _protoResolver;
    Ref<QzAudioManager> _audio;
    ActionSubscriber _actions;

    std::string _currentTapTipId; // empty: none is open
    int32_t _currentTapTipPanelId = -1;
    bool _closesTapTips = false;
};

} // namespace Brackwen::Client
