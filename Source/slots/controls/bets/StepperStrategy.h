#pragma once
// Two buttons that step through a list of values, and a label that shows the current value.
//
//     "Lines": {"Type": "StepperStrategy", "Tags": {"ValueObject": "LinesText"},
//               "MetaData": {"ValidValues": [1, 5, 10, 25], "MaximumValueIndex": 3},
//               "Strategies": {"UpButton": "More", "DownButton": "Less"}}
//     "call Lines Init"
//     Lines.CurrentValueIndex = 2 Lines.UpButtonLocked = true        -- in scripts
//
//     "Bet": {"Type": "BetPerLineStepperStrategy", …}                // changes the machine's bet
//     "Most": {"Type": "BetMaxButtonStrategy", "Strategies": {"BetMaxButton": "MostButton"}}
//                                                                    // selects the highest bet, and spins
#include "slots/controls/elements/UIElementButtonStrategy.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2::Strategies {

class StepperStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<StepperStrategy>& type);
    virtual void Init();

    int32_t GetCurrentValueIndex() const noexcept { return _index; }
    virtual void SetCurrentValueIndex(int32_t index); // clamps `index` to the valid range

    // Whether the buttons react to touches.
    bool IsUpButtonEnabled() const { return UpButton && UpButton->IsEnable(); }
    bool IsDownButtonEnabled() const { return DownButton && DownButton->IsEnable(); }
    void SetUpButtonEnabled(bool isEnabled) { UpButton->SetEnable(isEnabled); }
    void SetDownButtonEnabled(bool isEnabled) { DownButton->SetEnable(isEnabled); }
    bool IsUpButtonLocked() const { return UpButton && UpButton->IsLocked(); }
    void SetUpButtonLocked(bool isLocked) { UpButton->SetLocked(isLocked); }
    bool IsDownButtonLocked() const { return DownButton && DownButton->IsLocked(); }
    void SetDownButtonLocked(bool isLocked) { DownButton->SetLocked(isLocked); }

protected:
    virtual void UpButtonPressed() { SetCurrentValueIndex(_index + 1); } // not called while the button is locked
    virtual void DownButtonPressed() { SetCurrentValueIndex(_index - 1); }

    Handle<UIElementButtonStrategy> UpButton, DownButton;
    std::vector<int64_t> ValidValues;
    int32_t MinimumValueIndex = 0, MaximumValueIndex = 0;

private:
    Handle<SceneObject> TitleObject, ValueObject; // each has a label
    std::string TitleValue;
    int32_t _index = 0;
};

class BetPerLineStepperStrategy final : public StepperStrategy {
public:
    static void Describe(DescriptionOf<BetPerLineStepperStrategy>& type);
    void Init() override;
    void SetCurrentValueIndex(int32_t index) override;

private:
    void UpButtonPressed() override;
    void DownButtonPressed() override { DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetDecrease); }
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);
    void UpdateUpButtonLock(); // locks the button if the player's level doesn't allow a higher bet
};

class BetMaxButtonStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BetMaxButtonStrategy>& type);

private:
    Routine Init();
    void OnPressed();
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);

    Handle<UIElementButtonStrategy> BetMaxButton; // shows "onText" at the highest bet, and "offText" otherwise
    bool _wantsToSpin = false;
};

} // namespace ZodaDerira2::Strategies
