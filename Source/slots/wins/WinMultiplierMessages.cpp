#include "slots/wins/WinMultiplierMessages.h"

#include "slots/scene/NumberTexts.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(WinMultiplierMessageBarStrategy, AViewStrategy, (MessageText, MessageBar), (ShowMessage))
QZ_STRATEGY(WinMultiplierPopupMessageStrategy, MessageStrategy, (), ())

int32_t GetWinMultiplier(WritableModel& values) {
    const int32_t multiplier = values.Get<int32_t>("WinMultiplier");
    if (multiplier != 0) return multiplier;
    values.Set("WinMultiplier", 1);
    return 1;
}

void WinMultiplierMessageBarStrategy::ShowMessage() {
    if (!MessageBar) return;
    const std::string multiplier = FormatNumberToCharacters(GetWinMultiplier(Values()), 4);
    MessageBar->ShowMessageText(Replace(Translated(MessageText), "<total>", multiplier));
}

Routine WinMultiplierPopupMessageStrategy::ShowMessage() {
    if (!TextComponent) co_return;
    const int32_t multiplier = GetWinMultiplier(Values());
    if (multiplier > 1) co_await ShowText(Replace(Translated(MessageText), "<total>", FormatNumber(multiplier)));
}

} // namespace ZodaDerira2::Strategies
