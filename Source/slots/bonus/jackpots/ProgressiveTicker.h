#pragma once
// Shows a jackpot that seems to grow continuously: the number starts at 95 % of the jackpot's value, and slowly
// approaches that value.
//
//     ticker.Initialize(1000000, false);                          // 950,000 and counting
//     co_await ticker.UpdateToNewJackpotValue(1200000);           // rolls up to 95 % of that, then counts on slowly
#include "engine/ui/Label.h"
#include "runtime/numbers/Decimal.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ProgressiveTicker final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveTicker>& type);
    void Update() override;
    void Disabled() override; // completes a running roll-up

    void Initialize(int64_t jackpot, bool loopProgressiveValue); // loop: restarts at 95 % after passing the jackpot
    Routine UpdateToNewJackpotValue(int64_t jackpotValue);

private:
    int64_t ShareOf(int64_t value, const Decimal& share) const { return static_cast<int64_t>(Decimal(value) * share); }
    int64_t NextValue() const;
    Label* FindLabel() const { return progressiveCounterText ? progressiveCounterText.Get() : Owner().Get<Label>(); }
    bool IsOnScreen() const;
    void ShowNumber();

    bool shouldTickUp = true; // if false, shows the exact value
    Handle<Label> progressiveCounterText;
    Decimal boundHigherPercentage = 1, boundLowerPercentage = Decimal::Parse("0.95");
    Decimal counterChangeRate = Decimal::Parse("0.0027"); // fraction of the remaining amount that is added per second
    float rollUpTimeOnUpdate = 0;
    bool loopProgressiveValue = false;

    int64_t _displayed = 0, _jackpot = 0;
    bool _isCreeping = false;
    int32_t _updates = 0;                 // incremented to stop a running roll-up
    std::optional<int64_t> _rollUpTarget; // empty if no roll-up is running
    float _sinceUpdate = 1;
};

} // namespace ZodaDerira2
