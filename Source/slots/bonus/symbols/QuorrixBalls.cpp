#include "slots/bonus/symbols/QuorrixBalls.h"

#include "slots/model/WagerController.h"
#include "slots/scene/NumberTexts.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Strategies {

using namespace ModelStrategies;

QZ_STRATEGY(QuorrixStickySymbolStrategy, StickySymbolBonusStrategy,
            (NumberOfRows, ShowValues, SymbolExpansionPrefix, ActivationSoundName, ActivationAudioVolume,
             ReelSetStrategy),
            ())
QZ_STRATEGY(QuorrixSlotSymbolValueStrategy, SlotSymbolValueStrategy,
            (QuorrixSymbols, StripSymbolValues, RemapSymbolPositionToDependent, NumReels), (), "NumRows")

static constexpr int32_t cMaxCharacters = 4;

static void WriteOn(const SceneObject& object, const std::string& text) {
    for (auto* label : object.GetAllBelow<Label>(Among::Active)) label->_text = text;
}

std::optional<std::string> QuorrixStickySymbolStrategy::NameOf(const QuorrixSymbolValues& ball) const {
    static const std::map<int64_t, const char*> cJackpots = {{1, "GRAND"}, {2, "MAJOR"}, {3, "MINOR"}, {-1, "WILD"}};
    if (ball.PotentialBonusValue.empty()) return ball.PotentialChips.empty() ? std::nullopt : std::optional(SymbolName);
    const auto jackpot = cJackpots.find(ball.PotentialBonusValue[0]);
    return jackpot == cJackpots.end() ? std::nullopt : std::optional(SymbolName + jackpot->second);
}

void QuorrixStickySymbolStrategy::ShowBonusSymbol() {
    const auto values = Model<QuorrixSymbolValueModelStrategy>();
    if (!values) return;
    bool isAnyShown = false;
    for (const QuorrixSymbolValues& ball : values->Balls) isAnyShown |= ShowBall(ball);
    if (isAnyShown && !ActivationSoundName.empty())
        DispatchEvent(
            CoreEvents::SOUND_EVENT,
            SoundEventData{.SoundName = ActivationSoundName, .Volume = ActivationAudioVolume, .Replace = false});
}

bool QuorrixStickySymbolStrategy::ShowBall(const QuorrixSymbolValues& ball) {
    const std::optional<std::string> name = NameOf(ball);
    if (!name || ball.ReelPosition.size() < 2) return false;
    const int32_t reel = ball.ReelPosition[0], row = ball.ReelPosition[1];
    if (reel < 0 || reel >= NumberOfReels || row < 0 || row >= NumberOfRows) return false;
    SlotSymbolStrategy* symbol = OverlayController->ActivateSymbol(reel, row, *name, true);
    if (!symbol) return false;
    const bool hasChips = *name == SymbolName || *name == SymbolName + "WILD";
    auto* const text = symbol->SlotSymbolObject->GetBelow<Label>(Among::Active);
    if (ShowValues && hasChips && text && !ball.PotentialChips.empty())
        text->_text = FormatNumberToCharacters(ball.PotentialChips[0], cMaxCharacters);
    AddStuckSymbol(*symbol);
    const auto& size = ball.SymbolDimensions;
    if (const std::string event = size.size() == 2 ? SendSizeEvent(*symbol, size[0], size[1]) : ""; !event.empty())
        QzLogger::LogNormal("Slots", "ShowBonusSymbol: Set symbol {0},{1} dimensions via event {2}.", reel, row, event);
    return true;
}

std::string QuorrixStickySymbolStrategy::SendSizeEvent(const SlotSymbolStrategy& symbol, int32_t width,
                                                       int32_t height) const {
    if (width < 1 || height < 1) return {};
    const std::string event = SymbolExpansionPrefix + std::to_string(width) + "x" + std::to_string(height);
    DispatchEvent(event, std::vector<int32_t>{symbol.ReelIndex, symbol.RowIndex});
    return event;
}

void QuorrixStickySymbolStrategy::CleanUp() {
    StickySymbolBonusStrategy::CleanUp();
    if (!ReelSetStrategy) return;
    for (const auto& reel : ReelSetStrategy->SlotReelStrategies)
        for (const auto& symbol : reel->SlotSymbolStrategies) SendSizeEvent(*symbol, 1, 1);
}

const QuorrixSymbolValues* QuorrixSlotSymbolValueStrategy::FindValues(const SlotSymbolStrategy& symbol) const {
    const auto end = Model<QuorrixEndGameSymbolValueModelStrategy>();
    const bool hasEnded = end && !end->OnEndWin.empty();
    const SymbolValueModelStrategy* values = end.Get();
    if (!hasEnded) values = Model<QuorrixSymbolValueModelStrategy>().Get();
    int32_t reel = symbol.ReelIndex, row = symbol.RowIndex;
    if (RemapSymbolPositionToDependent && NumReels > 0) {
        if (row == 0) row = reel / NumReels;
        reel %= NumReels;
    }
    return values ? values->Find(reel, row) : nullptr;
}

void QuorrixSlotSymbolValueStrategy::ShowSymbolOverlay(SlotSymbolStrategy& symbol) {
    const bool isBall = std::ranges::find(QuorrixSymbols, symbol.CurrentSymbolName) != QuorrixSymbols.end();
    const SceneObject* look = symbol.ShownObject();
    if (!isBall || !look) return;
    if (symbol.ReelIndex != -1 && symbol.RowIndex != -1) {
        if (!Model<QuorrixSymbolValueModelStrategy>()) return;
        if (const QuorrixSymbolValues* value = FindValues(symbol)) {
            if (!value->PotentialChips.empty())
                WriteOn(*look, FormatNumberToCharacters(value->PotentialChips[0], cMaxCharacters));
            return;
        }
    }
    if (!StripSymbolValues.empty()) WriteOn(*look, RandomStripValue());
}

std::string QuorrixSlotSymbolValueStrategy::RandomStripValue() const {
    const int32_t drawn = Game().Random.Range(0, static_cast<int32_t>(StripSymbolValues.size()) - 1);
    const std::string& text = StripSymbolValues[static_cast<size_t>(drawn)];
    Decimal number;
    if (!Decimal::TryParse(text, number) || number == 0) return text;
    const Decimal chips = number * Game().Service<WagerController>().GetTotalWager();
    return FormatNumberToCharacters(static_cast<int64_t>(chips), cMaxCharacters);
}

} // namespace ZodaDerira2::Strategies
