#include "slots/bonus/picks/FreeSpinMessages.h"

#include "core/localization/Translated.h"
#include "slots/model/FreeSpinModels.h"
#include "slots/model/PlainModels.h"
#include "slots/scene/NumberTexts.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(FreeSpinBannerMessageStrategy, AMessageStrategy, (MessageObject, FreeSpinValuePrefix, FreeSpinCountsName),
            (ShowInitialTriggerMessage, ShowRetriggerMessage, SetTextMesh))
QZ_STRATEGY(RetriggerMessageStrategy, MessageStrategy,
            (FreeSpinTriggerName, IsBoostedRetrigger, SingleRetriggerMessageText),
            (EvaluateRetriggerComponent, GetTotalRetriggerAmount))
QZ_STRATEGY(BoostedRetriggerMessageStrategy, RetriggerMessageStrategy, (), ())
QZ_STRATEGY(RespinTotalMessageStrategy, MessageStrategy, (), ())
QZ_STRATEGY(FreeSpinTotalWinMessageStrategy, MessageStrategy, (MessageTextIfNoWin, OnlyShowOnWin), ())

static std::string WithTotal(const std::string& text, const std::string& total) {
    return Replace(Translated(text), "<total>", total);
}

// Returns the number of free spins awarded by the last reply, or an empty value if the reply hasn't set `trigger`.
static std::optional<int32_t> AwardedSpins(const SlotGame& game, const std::string& trigger, bool isBoosted = false) {
    const auto state = isBoosted ? game.Models.Get<BoostedFreeSpinStateModelStrategy>().As<FreeSpinStateModelStrategy>()
                                 : game.Models.Get<FreeSpinStateModelStrategy>();
    return state && game.Models.IsTriggered(trigger) ? state->ReturnedFreeSpins() : std::nullopt;
}

Routine FreeSpinBannerMessageStrategy::HideMessage() {
    if (MessageObject) MessageObject->SetActive(false);
    co_await NextFrame();
}

Routine FreeSpinBannerMessageStrategy::ShowInitialTriggerMessage() {
    const auto spins = AwardedSpins(Game(), "FreeSpinState");
    const SceneObject* counts = spins && MessageObject ? MessageObject->Find(FreeSpinCountsName) : nullptr;
    if (!counts) co_return;
    const std::string shown = FreeSpinValuePrefix + std::to_string(*spins);
    for (const auto& count : counts->Children()) count->SetActive(count->Name == shown);
    MessageObject->SetActive(true);
    co_await NextFrame();
}

int32_t RetriggerMessageStrategy::GetTotalRetriggerAmount() const {
    return AwardedSpins(Game(), FreeSpinTriggerName, IsBoostedRetrigger).value_or(-1);
}

Routine RetriggerMessageStrategy::ShowMessage() {
    const int32_t spins = GetTotalRetriggerAmount();
    if (spins == -1) co_return;
    const bool isSingle = spins == 1 && !SingleRetriggerMessageText.empty();
    co_await ShowText(isSingle ? SingleRetriggerMessageText
                               : WithTotal(MessageText, FormatNumberToCharacters(spins, 4)));
}

Routine RespinTotalMessageStrategy::ShowMessage() {
    const auto won = Model<TotalWonSoFarModelStrategy>();
    if (!won) co_return;
    const bool hasWon = won->TotalWonSoFar > Decimal(0);
    co_await ShowText(hasWon ? WithTotal(MessageText, FormatNumber(won->TotalWonSoFar))
                             : Translatable("RESPIN COMPLETE"));
}

Routine FreeSpinTotalWinMessageStrategy::ShowMessage() {
    if (!TextComponent) co_return QzLogger::LogNormal("Slots", "[ShowMessage] Text Mesh has no valid reference.");
    const int64_t won = Values().GetAsLong("FreeSpinTotalWinAmount");
    if (won < 1 && OnlyShowOnWin) co_return;
    co_await ShowText(won > 0 ? WithTotal(MessageText, FormatNumber(won)) : MessageTextIfNoWin);
}

} // namespace ZodaDerira2::Strategies
