#pragma once
// The bar below the reels: shows what a spin costs, lets the player change that, and shows what was won.
//
//     {"type": "BetsicleUIController", "plusButton": "Plus:PopsicleButton", "betAmountText": "Bet/Amount:Label", …}
//
//     widget.Init("_common/zodaderira2");                     // from then on it follows the machine's events
//     widget.SetMessage("Good luck!");
//     widget.SetPaylineWinText("3 plums win 400", "WIN: 900");       // instead of the message
//
// It never changes the bet itself: it asks with CHANGE_WAGER, and shows what the wager controller answers.
#include "slots/controls/BaseButton.h"
#include "slots/controls/elements/HUDItem.h"
#include "slots/game/SlotGame.h"

namespace Qz::Engine {
class Animator;
class Label;
} // namespace Qz::Engine

namespace ZodaDerira2 {

// A button that says why it does nothing: there is no further step, or the player's level doesn't allow it yet.
class PopsicleButton final : public BaseButton {
public:
    static void Describe(DescriptionOf<PopsicleButton>& type);
    void ShowUse(bool isUsable, bool isLocked);

    bool IsLocked() const noexcept { return _isLocked; }
    void SetLocked(bool isLocked);
    void SetColor(const Color& color);
    void SetText(const std::string& text, const std::string& message); // ignores `message`

    // Templates may call these, but they do nothing.
    void OnAutoSpin(const std::string&) {}
    void SetClickable(bool) {}

private:
    Handle<SceneObject> lockObject;
    Handle<Graphic> toColor;
    bool _isLocked = true;
};

class BetsicleUIController : public Component {
public:
    static void Describe(DescriptionOf<BetsicleUIController>& type);
    void Enabled() override { ShowStoredTier(); }

    void Init(std::string bundle); // where its tooltip and its sounds come from

    void SetMessage(const std::string& message);
    void SetPaylineWinText(const std::string& paylineWin, const std::string& totalWin);

    void Lock(); // the bet can't be changed, and no spin starts
    void Unlock();
    void InfoLock(); // no spin starts, and the paytable stays closed
    void InfoUnlock();

    HUDItem* MessageBar() const { return messageBar.Get(); } // null if it has none
    SceneObject* PlusButtonObject() const { return plusButton ? &plusButton->Owner() : nullptr; }

private:
    void OnPlusButtonPress(Ref<BaseButton>);
    void OnMinusButtonPress(Ref<BaseButton>);
    void OnBetMaxButtonPress(Ref<BaseButton>);
    void OnHelpButtonPress(Ref<BaseButton>);

    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);
    void OnWagerChangeLocked(const Value& level);
    void OnUserLevelChange() { ShowSteps(_shownBet); }
    void OnCurrentTierChanged(const Value& tier);

    void ShowSteps(int64_t bet);
    void ShowStoredTier();
    void SetLocked(bool isLocked);
    Routine ShowLevelTip(int32_t level);
    SlotGame& Game() const { return SlotGame::Of(*this); }

    Handle<BaseButton> plusButton, minusButton, betMaxButton, helpButton;
    Handle<PopsicleButton> plusBetButton, minusBetButton; // show whether a step is possible; null: the buttons above do
    Handle<Label> messageText, paylineWinText, totalWinText, betAmountText;
    Handle<HUDItem> messageBar;
    Handle<SceneObject> maskCollider;        // takes all taps while it is locked
    Handle<SceneObject> betIdleEffectInst;   // draws attention to the plus until the bet has been the highest
    Handle<SceneObject> betActiveEffectInst; // shown by the art itself; hidden with betIdleEffectInst
    Handle<Animator> tierAnimator, schwingAnimator;

    EventsGroup _events;
    std::string _bundle;
    bool _hearsButtons = false;
    bool _isLocked = false, _isInfoLocked = false;
    int64_t _shownBet = -1;
    RoutineId _tipping;
    Handle<SceneObject> _levelTip;
    std::string _levelTipText; // with {0} for the level
};

// The same under the name that templates use.
class BetsicleUI final : public BetsicleUIController {
public:
    static void Describe(DescriptionOf<BetsicleUI>& type);
};

} // namespace ZodaDerira2
