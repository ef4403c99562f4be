#pragma once
// Tell by how much the wins of a spin are multiplied: what is under "WinMultiplier". "<total>" in their texts is
// that number.
//
//     "Times": {"Type": "WinMultiplierMessageBarStrategy", "Strategies": {"MessageBar": "Bar"},
//               "MetaData": {"MessageText": "All wins x<total>!"}}
//     "call Times ShowMessage"
#include "slots/controls/MessageStrategy.h"
#include "slots/controls/bets/MessageBarStrategy.h"

namespace ZodaDerira2::Strategies {

int32_t TakeWinMultiplier(WritableModel& values); // sets it to 1 if there is none

class WinMultiplierMessageBarStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<WinMultiplierMessageBarStrategy>& type);
    void ShowMessage();

private:
    std::string MessageText;
    Handle<MessageBarStrategy> MessageBar;
};

// Shows the message in a text of its own, and only if the multiplier is above 1.
class WinMultiplierPopupMessageStrategy final : public MessageStrategy {
public:
    static void Describe(DescriptionOf<WinMultiplierPopupMessageStrategy>& type);
    Routine ShowMessage() override;
};

} // namespace ZodaDerira2::Strategies
