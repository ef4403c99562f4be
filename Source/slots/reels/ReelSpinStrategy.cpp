#include "slots/reels/ReelSpinStrategy.h"

#include "runtime/tasks/UnseenFailures.h"
#include "slots/model/PlainModels.h"
#include "slots/reels/SlotReelStrategy.h"
#include "slots/sound/SoundEventData.h"

#include <cmath>

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AReelSpinSubStrategy, AViewStrategy, (), ())
QZ_STRATEGY(AdditionalReelSpinSubStrategiesStrategy, AViewStrategy, (AdditionalSubStrategies), ())

void ReelSpinStrategy::Describe(DescriptionOf<ReelSpinStrategy>& type) {
    using Self = ReelSpinStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    type.Field("SlotReelStrategy", &Self::Reel);
    QZ_EACH(QZ_RECORD_FIELD, ConfigurationData, SubStrategies, AdditionalSubStrategies, ReelStrip, ReelStripIndex,
            SymbolPositionDelta, SpinBackwards, SoundPreIndex, TearSymbolOption, IsSpinning, IsLastMove)
    QZ_EACH(QZ_STRATEGY_METHOD, StartSpin, PositionForIntro, PlayIntro, PlayOutro, Nudge, ToggleSpinDirection,
            SetReelStrip)
}

void ReelSpinConfiguration::Describe(DescriptionOf<ReelSpinConfiguration>& type) {
    using Self = ReelSpinConfiguration;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    type.Property("UsePaddingConstantsSetter", &Self::UsePaddingConstants, &Self::SetUsePaddingConstants);
    QZ_EACH(QZ_RECORD_FIELD, SpinResultPaddingBeforeCount, SpinResultPaddingAfterCount, UseBackEndPadding,
            BeginningSpinTime, MiddleSpinTime, EndingSpinTime, EndingDelayTime, BeginningEasingAdjustment,
            EndingEasingAdjustment, SymbolPositionDelta, IntroTime, TallSymbolDigitSeparator, NudgeTime, InvertNudging,
            NudgeDownSoundName, NudgeUpSoundName, NudgeSoundVolume, CommonSubStrategies)
}

std::vector<Handle<SlotSymbolStrategy>>& ReelSpinStrategy::Symbols() const {
    auto& symbols = Reel->SlotSymbolStrategies;
    if (symbols.empty()) throw InvalidOperationException(Reel->Owner().Name + " has no symbols.");
    return symbols;
}

void ReelSpinStrategy::Init(SlotReelStrategy& reel, const std::vector<int32_t>& reelStrip) {
    Reel = &reel;
    _restHeights.clear();
    for (const auto& symbol : Symbols()) _restHeights.push_back(symbol->RestHeight());
    SetHeights(_restHeights); // the previous stage may have left the symbols at other heights
    if (SymbolPositionDelta == 0) SymbolPositionDelta = ConfigurationData->SymbolPositionDelta;
    if (SymbolPositionDelta == 0 && _restHeights.size() > 1)
        SymbolPositionDelta =
            (_restHeights.front() - _restHeights.back()) / static_cast<float>(_restHeights.size() - 1);
    _tallSymbols = TallSymbols(Symbols().at(0)->SymbolNames, ConfigurationData->TallSymbolDigitSeparator);
    ReelStrip = reelStrip;
    if (ReelStripIndex == -1) ResetReelStripIndex();
    std::ranges::copy(ConfigurationData->CommonSubStrategies, std::back_inserter(SubStrategies));
    if (AdditionalSubStrategies)
        std::ranges::copy(AdditionalSubStrategies->AdditionalSubStrategies, std::back_inserter(SubStrategies));
    for (const auto& other : SubStrategies)
        if (other) other->Init(*this);
}

// Aligns the symbols with their rows, because a bonus may reuse the art without the reels.
void ReelSpinStrategy::Handle_UNLOAD_VIEW_ASSETS() {
    FinishSlide();
    if (!GetWorld().Routines.IsRunning(_ending)) return;
    StopRoutine(_ending);
    SetHeights(_restHeights);
}

// Aligns the symbols with their rows if the stage ends during a spin.
void ReelSpinStrategy::Disabled() {
    if (_isMoving) SetHeights(_restHeights);
}

void ReelSpinStrategy::SetReelStrip(const std::vector<int32_t>& reelStrip) {
    ReelStrip = reelStrip;
    ResetReelStripIndex();
}

// Picks a random index that is neither the last one of the strip nor inside a tall symbol.
void ReelSpinStrategy::ResetReelStripIndex() {
    const auto length = static_cast<int32_t>(ReelStrip.size());
    ReelStripIndex = length > 1 ? Game().Random.Range(0, length - 2) : 0;
    if (length == 0) return;
    const auto* pieces = _tallSymbols.PiecesOf(ReelStrip[static_cast<size_t>(ReelStripIndex)]);
    const auto isPiece = [&] {
        return pieces && std::ranges::find(*pieces, ReelStrip[static_cast<size_t>(ReelStripIndex)]) != pieces->end();
    };
    for (int32_t left = length; left > 0 && isPiece(); --left) ReelStripIndex = (ReelStripIndex + length - 1) % length;
}

int32_t ReelSpinStrategy::TakeFromStrip() {
    const auto length = static_cast<int32_t>(ReelStrip.size());
    if (length == 0) return -1;
    const int32_t taken = std::clamp(ReelStripIndex, 0, length - 1); // a script may have set a shorter strip
    ReelStripIndex = (taken + length - 1) % length;
    return ReelStrip.at(static_cast<size_t>(taken));
}

ReelSpinStrategy::Easing ReelSpinStrategy::BeginningEasing() const {
    const float back = -0.5f * StepDistance() * ConfigurationData->BeginningEasingAdjustment;
    return [back](float time, float from, float by, float duration) {
        const float t = time / duration;
        if (t < 0.6f) return from + back * t / 0.6f;
        if (t < 0.9f) return from + back;
        return from + back + (by - back) * (t - 0.9f) / 0.1f;
    };
}

ReelSpinStrategy::Easing ReelSpinStrategy::EndingEasing() const {
    return [s = ConfigurationData->EndingEasingAdjustment](float time, float from, float by, float duration) {
        const float u = time / duration - 1;
        return from + by * (u * u * ((s + 1) * u + s) + 1);
    };
}

std::vector<float> ReelSpinStrategy::Heights() const {
    std::vector<float> heights;
    for (const auto& symbol : Symbols()) heights.push_back(symbol->LocalPosition().y);
    return heights;
}

void ReelSpinStrategy::SetHeights(const std::vector<float>& heights) {
    const auto& symbols = Symbols();
    for (size_t slot = 0; slot < std::min(symbols.size(), heights.size()); ++slot) {
        Vec3 position = symbols[slot]->LocalPosition();
        position.y = heights[slot];
        symbols[slot]->SetLocalPosition(position);
    }
}

void ReelSpinStrategy::EaseSlotSymbols(float time, const std::vector<float>& from, float by, float duration,
                                       const Easing& easing) {
    std::vector<float> heights;
    for (const float height : from) heights.push_back(easing(time, height, by, duration));
    SetHeights(heights);
}

Routine ReelSpinStrategy::Ease(std::vector<float> from, float by, float duration, Easing easing, float& time,
                               float longestFrame) {
    while (time < duration) {
        EaseSlotSymbols(time, from, by, duration, easing);
        co_await NextFrame();
        time += std::min(GetWorld().FrameSeconds(), longestFrame);
    }
}

void ReelSpinStrategy::MakeLastSlotSymbolFirst() {
    auto& symbols = Symbols();
    Vec3 position = symbols.front()->LocalPosition();
    position.y += SymbolPositionDelta;
    symbols.back()->SetLocalPosition(position);
    std::ranges::rotate(symbols, std::prev(symbols.end()));
}
void ReelSpinStrategy::MakeFirstSlotSymbolLast() {
    auto& symbols = Symbols();
    Vec3 position = symbols.back()->LocalPosition();
    position.y -= SymbolPositionDelta;
    symbols.front()->SetLocalPosition(position);
    std::ranges::rotate(symbols, std::next(symbols.begin()));
}

void ReelSpinStrategy::SetSlotSymbol(size_t slot, int32_t symbol, int32_t reelIndex, int32_t rowIndex,
                                     bool showOverlays) {
    if (slot >= Symbols().size()) return;
    Symbols()[slot]->DisplaySymbol(symbol == -1 ? TakeFromStrip() : symbol, reelIndex, rowIndex, showOverlays);
}

void ReelSpinStrategy::BringInSymbol(int32_t symbol, int32_t rowIndex, bool showOverlays) {
    if (SpinBackwards)
        MakeFirstSlotSymbolLast();
    else
        MakeLastSlotSymbolFirst();
    SetSlotSymbol(SpinBackwards ? Symbols().size() - 1 : 0, symbol, rowIndex == -1 ? -1 : Reel->ReelIndex, rowIndex,
                  showOverlays);
}

static int32_t PopLast(std::vector<int32_t>& list) {
    if (list.empty()) return -1;
    const int32_t last = list.back();
    list.pop_back();
    return last;
}

Routine ReelSpinStrategy::StartSpin() {
    if (IsSpinning) co_return; // the reel is still spinning, because no reply has arrived
    StopRoutine(_ending);      // the reel may still be settling from the last stop
    _slideEnd.clear();         // an intro may still be running
    StartSubStrategies(&AReelSpinSubStrategy::StartSpin);
    _isStopped = false;
    IsSpinning = _isTurning = _isMoving = true;
    _carriedOverSeconds = 0;
    // Drops the symbols that are already visible, and the next one, because the wind-up brings it in.
    for (int32_t seen = ConfigurationData->PaddingBefore(); seen >= 0; --seen) PopLast(_outcome.before);
    if (SpinBackwards) _outcome.before.clear();           // a reel that spins upwards doesn't reach these symbols
    co_await SlotGame::CatchAndReport(DoSpinBeginning()); // a failure must not keep StopSpin() waiting
    StartRoutine(ContinueSpin());
    co_await NextFrame();
}

Routine ReelSpinStrategy::DoSpinBeginning() {
    static constexpr float cLongestFrame = 1 / 30.0f;
    StartSubStrategies(&AReelSpinSubStrategy::DoSpinBeginning);
    const float duration = ConfigurationData->BeginningSpinTime;
    float time = 0;
    co_await Ease(_restHeights, StepDistance(), duration, BeginningEasing(), time, cLongestFrame);
    CarryOverTime(time, duration);
}

void ReelSpinStrategy::CarryOverTime(float time, float duration) {
    const float step = ConfigurationData->MiddleSpinTime;
    _carriedOverSeconds = step > 0 ? std::fmod(std::max(time - duration, 0.0f), step) : 0;
}

// Spins the reel until IsSpinning is false. Resets `_isTurning` even after an exception, because StopSpin() waits for
// that.
Routine ReelSpinStrategy::ContinueSpin() {
    try {
        if (!std::ranges::all_of(SubStrategies, [](const auto& other) { return static_cast<bool>(other); }))
            QzLogger::LogWarning("Slots", "[ReelSpinStrategy.ContinueSpin] A substrategy is null.");
        StartSubStrategies(&AReelSpinSubStrategy::ContinueSpin);
        while (IsSpinning) {
            BringInSymbol(PopLast(_outcome.before), -1, true);
            co_await DoSpinMiddle();
        }
    } catch (...) {
        ReportUnseenFailure(std::current_exception());
    }
    _isTurning = false;
}

// The symbol that leaves the reel has no next position, so it moves as far as its neighbour.
std::vector<float> ReelSpinStrategy::NextHeights() const {
    const size_t count = _restHeights.size();
    std::vector<float> next;
    for (size_t slot = 0; slot < count; ++slot) {
        const size_t ahead = SpinBackwards ? slot - 1 : slot + 1, behind = SpinBackwards ? slot + 1 : slot - 1;
        next.push_back(ahead < count    ? _restHeights[ahead]
                       : behind < count ? 2 * _restHeights[slot] - _restHeights[behind]
                                        : _restHeights[slot] + StepDistance());
    }
    return next;
}

Routine ReelSpinStrategy::DoSpinMiddle() {
    StartSubStrategies(&AReelSpinSubStrategy::DoSpinMiddle);
    const float duration = ConfigurationData->MiddleSpinTime;
    const std::vector<float> next = NextHeights();
    float time = _carriedOverSeconds;
    if (!(duration > 0)) co_await NextFrame(); // otherwise, ContinueSpin would loop forever in this frame
    for (; time < duration; time += GetWorld().FrameSeconds()) {
        std::vector<float> heights = _restHeights;
        for (size_t slot = 0; slot < heights.size(); ++slot)
            heights[slot] = Lerp(heights[slot], next[slot], time / duration);
        SetHeights(heights);
        co_await NextFrame();
    }
    CarryOverTime(time, duration);
}

// Returns the symbols in the order in which they enter the reel: from bottom to top if the reel spins downwards,
// otherwise from top to bottom. The padding that enters last is truncated or extended to its visible size.
std::vector<ReelSpinStrategy::Entry> ReelSpinStrategy::EntriesOf(const ReelOutcome& outcome) const {
    const auto& [rows, before, after] = outcome;
    const auto seenBefore = static_cast<size_t>(ConfigurationData->PaddingBefore());
    const auto seenAfter = static_cast<size_t>(ConfigurationData->PaddingAfter());
    std::vector<Entry> entries;
    for (size_t i = SpinBackwards ? before.size() : seenBefore; i > 0; --i)
        entries.push_back({i <= before.size() ? before[before.size() - i] : -1, -1});
    for (size_t row = 0; row < rows.size(); ++row) entries.push_back({rows[row], static_cast<int32_t>(row)});
    for (size_t i = 0; i < (SpinBackwards ? seenAfter : after.size()); ++i)
        entries.push_back({i < after.size() ? after[i] : -1, -1});
    if (!SpinBackwards) std::ranges::reverse(entries);
    return entries;
}

Routine ReelSpinStrategy::StopSpin(ReelOutcome outcome, ReelCallback onSound) {
    SetOutcome(outcome);
    IsSpinning = false;
    co_await NextFrame();
    StartSubStrategies(&AReelSpinSubStrategy::StopSpin, outcome);
    while (_isTurning) co_await NextFrame();

    // The reel keeps spinning while its top symbol is a lower piece of a tall one. If the names of all symbols on the
    // strip look like such pieces, as "GEM_1" and "GEM_2" do, none of them is tall.
    const auto isPiece = [&](int32_t symbol) { return _tallSymbols.IsTear(symbol); };
    while (isPiece(Symbols().front()->IndexOf(Symbols().front()->CurrentSymbolName)) &&
           !std::ranges::all_of(ReelStrip, isPiece)) {
        BringInSymbol(-1, -1, false);
        co_await DoSpinMiddle();
    }
    const auto rows = static_cast<int32_t>(outcome.rows.size());
    const int32_t soundRow = SpinBackwards ? rows - 1 - SoundPreIndex : SoundPreIndex;
    const std::vector<Entry> entries = EntriesOf(_outcome);
    for (const Entry& entry : entries) {
        BringInSymbol(entry.symbol, entry.row, entry.row != -1);
        if (entry.row != -1 && entry.row == soundRow && onSound) onSound(*Reel);
        if (&entry != &entries.back()) co_await DoSpinMiddle();
    }
    _ending = StartRoutine(DoSpinEnding()); // the last symbol is already in place
    co_await DoEndingDelay();
    for (int32_t row = 0; row < rows; ++row)
        DispatchEvent(ArtEvent::SYMBOL_LANDED, std::vector<int32_t>{Reel->ReelIndex, row});
    _isStopped = true;
    _isMoving = false;
    co_await NextFrame();
}

Routine ReelSpinStrategy::DoSpinEnding() {
    static constexpr float cBackSeconds = 0.3f;
    const float duration = ConfigurationData->EndingSpinTime * (0.4f + 0.3f * Game().Random.Float());
    for (float time = 0; time < duration; time += GetWorld().FrameSeconds()) {
        StartSubStrategies(&AReelSpinSubStrategy::DoSpinEnding);
        EaseSlotSymbols(time, _restHeights, StepDistance() / 2, duration, EndingEasing());
        co_await NextFrame();
    }
    float time = 0;
    if (duration > 0) co_await Ease(Heights(), -StepDistance() / 2, cBackSeconds, EndingEasing(), time);
    SetHeights(_restHeights);
}

Routine ReelSpinStrategy::DoEndingDelay() {
    StartSubStrategies(&AReelSpinSubStrategy::DoEndingDelay);
    co_await TimeSpan::FromSeconds(ConfigurationData->EndingDelayTime);
    co_await NextFrame();
}

void ReelSpinStrategy::SetOutcome(const ReelOutcome& outcome) {
    _outcome = outcome;
    if (ConfigurationData->UseBackEndPadding) return;
    _outcome.before.clear();
    _outcome.after.clear();
    if (outcome.rows.empty()) return;
    if (const auto* pieces = _tallSymbols.PiecesOf(outcome.rows.front()))
        _outcome.before.assign(pieces->begin(), std::ranges::find(*pieces, outcome.rows.front()));
    if (const auto* pieces = _tallSymbols.PiecesOf(outcome.rows.back()))
        _outcome.after.assign(std::next(std::ranges::find(*pieces, outcome.rows.back())), pieces->end());
}

void ReelSpinStrategy::DisplayOutcome(const ReelOutcome& outcome) {
    SetOutcome(outcome);
    const ReelSpinConfiguration& config = *ConfigurationData;
    const auto countOf = [&](int32_t constant, const std::vector<int32_t>& padding) {
        return config.UsePaddingConstants() ? static_cast<size_t>(constant) : padding.size();
    };
    const std::vector<int32_t>&before = _outcome.before, &after = _outcome.after;
    size_t slot = Symbols().size(); // counts down; symbols without a remaining slot are skipped
    for (size_t i = countOf(config.PaddingAfter(), outcome.after); i-- > 0;) {
        // Symbols that the reply omits are copied from the strip, and appear again when the reel spins.
        const size_t below = static_cast<size_t>(ReelStripIndex) + 1 + i - after.size();
        const int32_t symbol = i < after.size()    ? after[i]
                               : ReelStrip.empty() ? -1
                                                   : ReelStrip[below % ReelStrip.size()];
        SetSlotSymbol(--slot, symbol, -1, -1, false);
    }
    for (size_t row = outcome.rows.size(); row-- > 0;)
        SetSlotSymbol(--slot, outcome.rows[row], Reel->ReelIndex, static_cast<int32_t>(row), true);
    const size_t padding = countOf(config.PaddingBefore(), outcome.before);
    for (size_t i = 0; i < padding; ++i)
        SetSlotSymbol(--slot, i < before.size() ? before[before.size() - 1 - i] : -1, -1, -1, false);
}

void ReelSpinStrategy::PositionForIntro() {
    StopRoutine(_ending); // the reel may still be settling
    const float height = -StepDistance() * static_cast<float>(_restHeights.size());
    EaseSlotSymbols(1, _restHeights, height, 1, Linear);
}

Routine ReelSpinStrategy::PlayIntro() {
    StartSubStrategies(&AReelSpinSubStrategy::PlayIntro);
    std::vector<float> above = _restHeights;
    for (float& height : above) height -= StepDistance() * static_cast<float>(above.size());
    return Slide(std::move(above));
}
Routine ReelSpinStrategy::PlayOutro() {
    StartSubStrategies(&AReelSpinSubStrategy::PlayOutro);
    return Slide(_restHeights);
}

static constexpr float cLongestSlideFrame = 1 / 60.0f;

void ReelSpinStrategy::FinishSlide() {
    if (!_slideEnd.empty()) SetHeights(std::exchange(_slideEnd, {}));
}

// Moves the reel by its own height, starting at the heights `from`.
Routine ReelSpinStrategy::Slide(std::vector<float> from) {
    co_await Game().WhenEnded(_ending);
    const float by = StepDistance() * static_cast<float>(from.size()), duration = ConfigurationData->IntroTime;
    _slideEnd = from;
    for (float& height : _slideEnd) height += by;
    for (float time = 0; time < duration && !_slideEnd.empty();
         time += std::min(GetWorld().FrameSeconds(), cLongestSlideFrame)) {
        EaseSlotSymbols(time, from, by, duration, Linear);
        co_await NextFrame();
    }
    FinishSlide();
    co_await NextFrame();
}

Routine ReelSpinStrategy::Nudge() {
    const auto model = Game().Models.Get<NudgeModelStrategy>();
    const auto reel = static_cast<size_t>(Reel->ReelIndex);
    if (!model || reel >= model->PossibleNudge.size() || model->PossibleNudge[reel].empty()) co_return;
    const int32_t by = model->PossibleNudge[reel][0] * (ConfigurationData->InvertNudging ? -1 : 1);
    if (by == 0) co_return;
    co_await Game().WhenEnded(_ending);
    const ReelSpinConfiguration& config = *ConfigurationData;
    const std::string& sound = by > 0 ? config.NudgeDownSoundName : config.NudgeUpSoundName;
    if (!sound.empty())
        DispatchEvent(CoreEvents::SOUND_EVENT,
                      SoundEventData{.SoundName = sound, .Volume = config.NudgeSoundVolume, .Replace = false});
    const float seconds = config.NudgeTime / static_cast<float>(std::abs(by));
    _isMoving = true;
    if (by > 0)
        co_await MoveDown(by, seconds, true);
    else
        co_await MoveUp(-by, seconds, true);
    _isMoving = false;
}

// If `overshoots` is set, the last step overshoots and springs back.
Routine ReelSpinStrategy::MoveDown(int32_t steps, float stepSeconds, bool overshoots) {
    const auto seen = static_cast<size_t>(ConfigurationData->PaddingBefore());
    auto& [rows, before, after] = _outcome;
    for (int32_t left = ClampCount(steps); left > 0; --left) {
        MakeLastSlotSymbolFirst();
        SetSlotSymbol(0, before.size() > seen ? before[before.size() - 1 - seen] : -1, -1, -1, false);
        rows.insert(rows.begin(), PopLast(before));
        after.insert(after.begin(), PopLast(rows));
        float time = 0;
        co_await Ease(Heights(), -SymbolPositionDelta, stepSeconds, overshoots && left == 1 ? EndingEasing() : Linear,
                      time, cLongestSlideFrame);
        SetHeights(_restHeights);
    }
}

Routine ReelSpinStrategy::MoveUp(int32_t steps, float stepSeconds, bool overshoots) {
    const auto seen = static_cast<size_t>(ConfigurationData->PaddingAfter());
    auto& [rows, before, after] = _outcome;
    for (int32_t left = ClampCount(steps); left > 0; --left) {
        MakeFirstSlotSymbolLast();
        SetSlotSymbol(Symbols().size() - 1, after.size() > seen ? after[seen] : -1, -1, -1, false);
        rows.push_back(after.empty() ? -1 : after.front());
        if (!after.empty()) after.erase(after.begin());
        before.push_back(rows.front());
        rows.erase(rows.begin());
        float time = 0;
        co_await Ease(Heights(), SymbolPositionDelta, stepSeconds, overshoots && left == 1 ? EndingEasing() : Linear,
                      time, cLongestSlideFrame);
        SetHeights(_restHeights);
    }
}

} // namespace ZodaDerira2::Strategies
