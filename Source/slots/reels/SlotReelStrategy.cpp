#include "slots/reels/SlotReelStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ASlotReelSubStrategy, AViewStrategy, (SlotReelStgy), ())

void SlotReelStrategy::Describe(DescriptionOf<SlotReelStrategy>& type) {
    using Self = SlotReelStrategy;
    using Rows = const std::vector<int32_t>&;
    type.Base<IgnoringStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, SlotSymbolStrategies, SlotReelSubStrategies, ReelSpinStrategy, NormalizeSymbolsInSlotReel,
            ReelIndex, StopSpinReelOrderIndex, OutcomeSymbolsCount, BeforeOutcomeSymbolsCount, AfterOutcomeSymbolsCount,
            ReelBySymbolIndex, CenterPosition, ReelStopSoundTriggered)
    QZ_EACH(QZ_STRATEGY_METHOD, StartSpin, PlayIntro, PlayOutro, PositionForIntro, Fade, Reset, DisplaySymbols,
            DisplaySubSymbols, UpdateOutcomesSymbolsCount, VisibleSymbols, NotVisibleSymbols, GetSlotSymbol, Contains,
            SymbolCount, IsReelStopped)
    type.Method("DisplayOutcome", static_cast<void (Self::*)(Rows, Rows, Rows)>(&Self::DisplayOutcome));
}

std::pair<int32_t, int32_t> SlotReelStrategy::PaddingsOf(const ReelOutcome& outcome) const {
    const ReelSpinConfiguration& config = *ReelSpinStrategy->ConfigurationData;
    if (config.UsePaddingConstants()) return {config.PaddingBefore(), config.PaddingAfter()};
    return {static_cast<int32_t>(outcome.before.size()), static_cast<int32_t>(outcome.after.size())};
}

void SlotReelStrategy::Init(int32_t reelIndex, const ReelOutcome& outcome, const std::vector<int32_t>& reelStrip) {
    if (!_initialOrder.empty()) return;
    ReelIndex = reelIndex;
    OutcomeSymbolsCount = static_cast<int32_t>(outcome.rows.size());
    std::tie(BeforeOutcomeSymbolsCount, AfterOutcomeSymbolsCount) = PaddingsOf(outcome);
    for (const auto& symbol : SlotSymbolStrategies) symbol->Init(this);
    ReelSpinStrategy->Init(*this, reelStrip);
    if (const auto window = VisibleSymbols(); !window.empty())
        CenterPosition = (window.front()->WorldPosition() + window.back()->WorldPosition()) * 0.5f;
    _initialOrder = SlotSymbolStrategies;
    for (const auto& other : SlotReelSubStrategies)
        if (other) other->Init(*this);
    DisplayOutcome(outcome);
}

void SlotReelStrategy::DisplayOutcome(const ReelOutcome& outcome) {
    ReelBySymbolIndex = outcome.rows;
    ReelSpinStrategy->DisplayOutcome(outcome);
}

void SlotReelStrategy::DisplaySymbols(const Words& symbolNames) {
    int32_t row = 0;
    for (const std::string& name : symbolNames)
        if (auto* symbol = GetSlotSymbol(row++)) symbol->DisplaySymbol(name, -1, -1, true);
}

void SlotReelStrategy::DisplaySubSymbols(bool showInPaddingSymbols) {
    const auto first = static_cast<size_t>(showInPaddingSymbols ? 0 : BeforeOutcomeSymbolsCount);
    for (size_t i = first; i < SlotSymbolStrategies.size(); ++i) SlotSymbolStrategies[i]->DisplaySubSymbols();
}

void SlotReelStrategy::Reset() {
    std::vector<Vec3> positions;
    for (const auto& symbol : SlotSymbolStrategies) positions.push_back(symbol->LocalPosition());
    SlotSymbolStrategies = _initialOrder;
    for (size_t i = 0; i < std::min(positions.size(), _initialOrder.size()); ++i) // a script may have removed symbols
        SlotSymbolStrategies[i]->SetLocalPosition(positions[i]);
}

Routine SlotReelStrategy::RunSubStrategies(Routine (ASlotReelSubStrategy::*routine)()) {
    for (size_t i = 0; i < SlotReelSubStrategies.size(); ++i) {
        const auto other = RefTo(SlotReelSubStrategies[i].Get()); // a script may destroy the strategy during the wait
        if (other && !IsIgnored(*other)) co_await SlotGame::CatchAndReport(((*other).*routine)());
    }
}

Routine SlotReelStrategy::StartSpin() {
    ReelBySymbolIndex.clear();
    ReelStopSoundTriggered = false;
    const auto spin = RefTo(&*ReelSpinStrategy); // a script may destroy the strategy during the wait
    co_await spin->StartSpin();
    co_await RunSubStrategies(&ASlotReelSubStrategy::OnReelStart);
    for (const auto& symbol : std::vector(SlotSymbolStrategies)) // a copy, because scripts may change the list
        if (symbol) symbol->OnSpinStart();
}

Routine SlotReelStrategy::StopAndNotify(ReelOutcome outcome, ReelCallback onSound) {
    const auto spin = RefTo(&*ReelSpinStrategy);
    co_await spin->StopSpin(std::move(outcome), std::move(onSound));
    for (const auto& symbol : std::vector(SlotSymbolStrategies))
        if (symbol) symbol->OnSpinStop();
    co_await RunSubStrategies(&ASlotReelSubStrategy::OnReelStop);
}

Routine SlotReelStrategy::StopSpin(ReelOutcome outcome, ReelCallback onComplete, ReelCallback onSound) {
    ReelBySymbolIndex = outcome.rows;
    // Reports the reel as stopped even if something fails. Otherwise, the spin would never end.
    co_await SlotGame::CatchAndReport(StopAndNotify(std::move(outcome), std::move(onSound)));
    onComplete(*this);
    co_await NextFrame();
}

Routine SlotReelStrategy::Fade(Words words) {
    std::vector<RoutineId> fading;
    for (const auto& symbol : SlotSymbolStrategies) fading.push_back(symbol->StartRoutine(symbol->Fade(words)));
    co_await TimeSpan::FromSeconds(Word(words, 0, 0.0f));
    for (const RoutineId each : fading) co_await Game().WhenEnded(each);
}

SlotSymbolStrategy* SlotReelStrategy::GetSlotSymbol(int32_t row) const {
    const int32_t index = BeforeOutcomeSymbolsCount + row;
    return index >= 0 && index < std::ssize(SlotSymbolStrategies)
               ? SlotSymbolStrategies[static_cast<size_t>(index)].Get()
               : nullptr;
}

std::vector<SlotSymbolStrategy*> SlotReelStrategy::VisibleSymbols() const {
    std::vector<SlotSymbolStrategy*> symbols;
    for (int32_t row = 0; row < VisibleRows(); ++row)
        if (auto* symbol = GetSlotSymbol(row)) symbols.push_back(symbol);
    return symbols;
}

std::vector<SlotSymbolStrategy*> SlotReelStrategy::NotVisibleSymbols() const {
    std::vector<SlotSymbolStrategy*> symbols;
    const int32_t rows = VisibleRows(), end = rows + ClampCount(AfterOutcomeSymbolsCount);
    for (int32_t row = -ClampCount(BeforeOutcomeSymbolsCount); row < end; ++row)
        if (auto* symbol = row < 0 || row >= rows ? GetSlotSymbol(row) : nullptr) symbols.push_back(symbol);
    return symbols;
}

int32_t SlotReelStrategy::SymbolCount(std::string_view symbolName) const {
    int32_t count = 0;
    const int32_t rows = std::min(VisibleRows(), static_cast<int32_t>(ReelBySymbolIndex.size()));
    for (int32_t row = 0; row < rows; ++row) {
        const auto* symbol = GetSlotSymbol(row);
        count += symbol && symbol->GetSymbolName(ReelBySymbolIndex[static_cast<size_t>(row)]) == symbolName;
    }
    return count;
}

void SlotReelStrategy::UpdateOutcomesSymbolsCount(const Words& words) {
    BeforeOutcomeSymbolsCount = Word(words, 0, BeforeOutcomeSymbolsCount);
    OutcomeSymbolsCount = Word(words, 1, OutcomeSymbolsCount);
    AfterOutcomeSymbolsCount = Word(words, 2, AfterOutcomeSymbolsCount);
}

} // namespace ZodaDerira2::Strategies
