#pragma once
// The bar below the reels. It shows the bet, lets the player change it, and announces wins.
//
//     {"type": "BetsicleUIController", "plusButton": "Plus:PopsicleButton", "betAmountText": "Bet/Amount:Label", …}
//
//     widget.Init("_common/zodaderira2");                     // starts listening to the machine's events
//     widget.SetMessage("Good luck!");
//     widget.SetPaylineWinText("3 plums win 400", "WIN: 900");       // replaces the message
//
// The bar never changes the bet itself. It sends CHANGE_WAGER, and shows the bet in the wager controller's reply.
#include "slots/controls/BaseButton.h"
#include "slots/controls/elements/HUDItem.h"
#include "slots/game/SlotGame.h"

namespace Qz::Engine {
class Animator;
class Label;
} // namespace Qz::Engine

namespace ZodaDerira2 {

// A button that is grey while it is unavailable, and can show a lock.
class PopsicleButton final : public BaseButton {
public:
    static void Describe(DescriptionOf<PopsicleButton>& type);
    void ShowAvailability(bool isUsable, bool isLocked);

    bool IsLocked() const noexcept { return _isLocked; }
    void SetLocked(bool isLocked);
    void SetColor(const Color& color);
    void SetText(const std::string& text, const std::string& message); // ignores `message`

    // Placeholders that templates may call.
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

    void Init(std::string bundle); // `bundle` contains the tooltip and the sounds

    void SetMessage(const std::string& message);
    void SetPaylineWinText(const std::string& paylineWin, const std::string& totalWin);

    void Lock(); // prevents spins and changes to the bet
    void Unlock();
    void InfoLock(); // prevents spins and keeps the paytable closed
    void InfoUnlock();

    HUDItem* MessageBar() const { return messageBar.Get(); } // null if there is none
    SceneObject* PlusButtonObject() const { return plusButton ? &plusButton->Owner() : nullptr; }

private:
    void OnPlusButtonPress(Ref<BaseButton>);
    void OnMinusButtonPress(Ref<BaseButton>);
    void OnBetMaxButtonPress(Ref<BaseButton>);
    void OnHelpButtonPress(Ref<BaseButton>);

    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);
    void OnWagerChangeLocked(const Value& level);
    void OnUserLevelChange() { UpdateStepButtons(_shownBet); }
    void OnCurrentTierChanged(const Value& tier);

    void UpdateStepButtons(int64_t bet);
    void ShowStoredTier();
    void SetLocked(bool isLocked);
    Routine ShowLevelTip(int32_t level);
    SlotGame& Game() const { return SlotGame::Of(*this); }

    Handle<BaseButton> plusButton, minusButton, betMaxButton, helpButton;
    // These buttons show whether the bet can be changed. If one is null, plusButton or minusButton shows it instead.
    Handle<PopsicleButton> plusBetButton, minusBetButton;
    Handle<Label> messageText, paylineWinText, totalWinText, betAmountText;
    Handle<HUDItem> messageBar;
    Handle<SceneObject> maskCollider;        // catches all taps while the bar is locked
    Handle<SceneObject> betIdleEffectInst;   // highlights the plus button until the highest bet is reached
    Handle<SceneObject> betActiveEffectInst; // shown by the template; hidden together with betIdleEffectInst
    Handle<Animator> tierAnimator, schwingAnimator;

    EventsGroup _events;
    std::string _bundle;
    bool _isSubscribed = false;
    bool _isLocked = false, _isInfoLocked = false;
    int64_t _shownBet = -1;
    RoutineId _tipRoutine;
    Handle<SceneObject> _levelTip;
    std::string _levelTipText; // contains {0} in place of the level
};

// Behaves like BetsicleUIController. Templates may use either name.
class BetsicleUI final : public BetsicleUIController {
public:
    static void Describe(DescriptionOf<BetsicleUI>& type);
};

} // namespace ZodaDerira2
