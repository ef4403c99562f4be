#pragma once
// The dialogs in which the player confirms a purchase. The action "close_confirm_purchase" closes them. They then
// trigger "open_prize_box_reward" with the same parameters.
//
//     {"type": "StorePurchaseConfirmationDialog", "ScrimType": "DarkScrim", "CanvasGroup": ":CanvasGroup"}
//     {"type": "StorePrizePurchaseConfirmationDialog", …, "Box": "Card/Box:TimelinePlayer",
//      "Collect": "Store/BoxJump", "TapToOpen": "Rewards/Shake", "Open": "Store/BoxOpen", "Asking": "Ask", "Waiting": "Tap"}
#include "engine/animation/TimelinePlayer.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

class StorePurchaseConfirmationDialog : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<StorePurchaseConfirmationDialog>& type);
    void Show() override;
    void Hide() override;
    void OnBackButtonPressed() override { _uiActionReg->TryTriggerAction("cancel_confirm_purchase"); }

protected:
    virtual void OnConfirmed(const Value& receipt); // also called if nothing was bought

    ActionSubscriber _actions;
};

// Confirms the purchase of a prize box. The purchased box jumps out of the dialog, and opens when the player taps it
// ("purchase_confirm_tap_to_open").
class StorePrizePurchaseConfirmationDialog final : public StorePurchaseConfirmationDialog {
public:
    static constexpr float DELAY_OPEN_PRIZE_AWARD_PANEL = 1.76f; // in seconds

    static void Describe(DescriptionOf<StorePrizePurchaseConfirmationDialog>& type);

    Handle<Engine::TimelinePlayer> Box;
    Ref<Engine::Timeline> Collect, TapToOpen, Open;
    Handle<SceneObject> Asking, Waiting; // visible before the purchase, and after it

    void Show() override;
    void Hide() override;
    void OnBackButtonPressed() override;

protected:
    void OnConfirmed(const Value& receipt) override;

private:
    void ShowQuestion(bool isAsking);
    void OnTap();

    Ref<QzAudioManager> _audio;
    std::optional<Value> _receipt; // the purchased box's receipt, until its contents are shown
    uint32_t _shimmer = 0;         // the sound of the box while it waits for a tap
    bool _isOpening = false;
};

} // namespace Brackwen::Client
