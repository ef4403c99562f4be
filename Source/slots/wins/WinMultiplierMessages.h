#pragma once
// Messages that show the current win multiplier. The value "WinMultiplier" replaces "<total>" in the text.
//
//     "Times": {"Type": "WinMultiplierMessageBarStrategy", "Strategies": {"MessageBar": "Bar"},
//               "MetaData": {"MessageText": "All wins x<total>!"}}
//     "call Times ShowMessage"
#include "slots/controls/MessageStrategy.h"
#include "slots/controls/bets/MessageBarStrategy.h"

namespace ZodaDerira2::Strategies {

int32_t GetWinMultiplier(WritableModel& values); // returns "WinMultiplier"; if it is 0, first sets it to 1

class WinMultiplierMessageBarStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<WinMultiplierMessageBarStrategy>& type);
    void ShowMessage();

private:
    std::string MessageText;
    Handle<MessageBarStrategy> MessageBar;
};

// Shows the message in a separate text, and only if the multiplier is greater than 1.
class WinMultiplierPopupMessageStrategy final : public MessageStrategy {
public:
    static void Describe(DescriptionOf<WinMultiplierPopupMessageStrategy>& type);
    Routine ShowMessage() override;
};

} // namespace ZodaDerira2::Strategies
