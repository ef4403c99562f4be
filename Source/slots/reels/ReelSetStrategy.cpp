#include "slots/reels/ReelSetStrategy.h"

#include "slots/sound/SoundEventData.h"
#include "slots/stages/StageController.h"

namespace ZodaDerira2::Strategies {

void ReelSetStrategy::Describe(DescriptionOf<ReelSetStrategy>& type) {
    using Self = ReelSetStrategy;
    type.Base<IgnoringStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, SlotReelStrategies, ReelStopSoundStrategies, ReelSetAnticipationStrategies,
            SlotReelHighlightStrategies, ReelLandingStrategies, StartSpinReelOrder, StopSpinReelOrder, StartSpinDelays,
            StopSpinDelays, MinimumStopSpinDelay, AreReelsRandomlyStopping, IntroStartDelay, IntroStartReelsDelays,
            IntroStartReelOrder)
    QZ_EACH(QZ_RECORD_FIELD, ReelStopSoundNames, RandomizeReelStopSounds, ReelIndexVolume, PlayReelStopSoundDelay,
            PlayDefaultWithAlternateSounds, ReelsPerReelSet, RemoveSymbolFromSpinResultPadding, IgnoreSpinModelOnInit,
            ActiveReel, SpinMetaDataModelStrategyName, SpinModelStrategyName, SlamStopped,
            SubSymbolIgnoredSlotReelStrategies)
    // Ignored, because each reel's ReelSpinConfiguration defines the amount of padding.
    type.Mark(IgnoredKeys{{"SpinResultPaddingBeforeCount", "SpinResultPaddingAfterCount"}});
    QZ_EACH(QZ_STRATEGY_METHOD, Init, StartSpin, StopSpin, ForceSlamStop, DisplayOutcome, Reset, PositionForIntro,
            PlayIntro, PlayOutro, Fade, ChangeActiveReelStrip, DisplaySubSymbols, StopAnticipationEffect,
            ChangeSpinModelStrategy, SetStopDelayTime, SetReelStopSounds, ShuffleReels, LockReel)
}

// Adds the target symbols of transformations to the reply's list of symbol names, because the reply omits them.
void ReelSetStrategy::AddTransformedSymbols() const {
    const auto* metaData = Game().Service<StageController>().CurrentMetaData();
    const auto model = Game().Models.Get<SpinMetaDataModelStrategy>(SpinMetaDataModelStrategyName);
    if (!model || !metaData || !metaData->TransformSymbolName) return;
    Words& names = model->SymbolsAtIndexPosition;
    for (const std::string& name : *metaData->TransformSymbolName)
        if (!name.empty() && std::ranges::find(names, name) == names.end()) names.push_back(name);
}

ReelSetStrategy::Strip ReelSetStrategy::FindStrip(const std::string& name, size_t reels) const {
    const auto* metaData = Game().Service<StageController>().CurrentMetaData();
    const auto model = Game().Models.Get<SpinMetaDataModelStrategy>(SpinMetaDataModelStrategyName);
    const auto columns = metaData && metaData->ReelStrips ? metaData->ReelStrips->GetStrip(name) : std::nullopt;
    if (!columns || columns->size() < reels)
        throw InvalidOperationException(
            Format("The stage's ReelStrips have no strip {0} for {1} reels.", name, static_cast<int32_t>(reels)));
    const Words names = model ? model->SymbolsAtIndexPosition : Words();
    Strip strip;
    for (const Words& column : *columns) {
        auto& symbols = strip.emplace_back();
        for (const std::string& symbol : column) {
            const auto found = std::ranges::find(names, symbol);
            symbols.push_back(found == names.end() ? -1 : static_cast<int32_t>(found - names.begin()));
        }
    }
    return strip;
}

ReelOutcome ReelSetStrategy::OutcomeOf(const SpinModelStrategy& spin, size_t column, size_t paddingColumn) const {
    const auto paddingIn = [&](const SymbolColumns& columns) {
        std::vector<int32_t> symbols = paddingColumn < columns.size() ? columns[paddingColumn] : std::vector<int32_t>();
        const auto& change = RemoveSymbolFromSpinResultPadding;
        if (change.size() > 1) std::ranges::replace(symbols, change[0], change[1]);
        return symbols;
    };
    return {spin.ReelsBySymbolIndex.at(column), paddingIn(spin.SpinResultPaddingBefore),
            paddingIn(spin.SpinResultPaddingAfter)};
}

Routine ReelSetStrategy::Init() {
    for (auto* order : {&StartSpinReelOrder, &StopSpinReelOrder, &IntroStartReelOrder})
        std::erase_if(*order, [&](int32_t reel) { return reel < 0 || reel >= std::ssize(SlotReelStrategies); });
    AddTransformedSymbols();
    const Strip strip = FindStrip(ActiveReel, SlotReelStrategies.size());
    const auto spin = SpinModel();
    if (!spin || spin->ReelsBySymbolIndex.empty())
        throw InvalidOperationException("No reply has contained the symbols on the reels yet.");
    for (size_t i = 0; i < SlotReelStrategies.size(); ++i) {
        SlotReelStrategy& reel = *SlotReelStrategies[i];
        ReelOutcome outcome = OutcomeOf(*spin, i % spin->ReelsBySymbolIndex.size(),
                                        i % static_cast<size_t>(std::max(ReelsPerReelSet, 1)));
        if (IgnoreSpinModelOnInit) { // the last reply may belong to another stage with a smaller window
            const auto [before, after] = reel.PaddingsOf(outcome);
            const auto rows = std::ssize(reel.SlotSymbolStrategies) - before - after;
            outcome.rows.assign(strip[i].begin(),
                                strip[i].begin() + std::clamp<ptrdiff_t>(rows, 0, std::ssize(strip[i])));
        }
        reel.Init(static_cast<int32_t>(i), outcome, strip[i]);
    }
    _isLocked.resize(SlotReelStrategies.size());
    RemoveSymbolFromPadding();
    co_await NextFrame();
}

void ReelSetStrategy::RemoveSymbolFromPadding() const {
    const auto change = RemoveSymbolFromSpinResultPadding; // a copy, because scripts may change the list
    if (change.size() < 2) return;
    for (const auto& reel : std::vector(SlotReelStrategies))
        for (SlotSymbolStrategy* symbol : reel->NotVisibleSymbols())
            if (!symbol->CurrentSymbolName.empty() && symbol->GetSymbolName(change[0]) == symbol->CurrentSymbolName)
                symbol->DisplaySymbol(change[1], -1, -1, true);
}

bool ReelSetStrategy::IsLocked(int32_t reel) const {
    return reel >= 0 && reel < std::ssize(_isLocked) && _isLocked[static_cast<size_t>(reel)];
}
void ReelSetStrategy::LockReel(int32_t reelIndex, bool isLocked) {
    _isLocked.at(static_cast<size_t>(reelIndex)) = isLocked;
}

static float DelayAt(const std::vector<float>& delays, size_t index) {
    if (delays.empty()) return 0;
    return index < delays.size() ? delays[index] : delays[0];
}

Routine ReelSetStrategy::StartSpin() {
    _awaitsStop = true;
    return RunInOrder(StartReels());
}
Routine ReelSetStrategy::StopSpin() {
    _awaitsStop = false;
    return RunInOrder(StopReels());
}

// Runs `action` after all earlier starts and stops have ended. Otherwise, a reel that is stopped before it has started,
// or started while it stops, would spin forever.
Routine ReelSetStrategy::RunInOrder(Routine action) {
    const auto hasEnded = [](const std::weak_ptr<char>& other) { return other.expired(); };
    const auto token = std::make_shared<char>(); // destroyed with this routine, even if a script stops it
    std::erase_if(_unfinishedActions, hasEnded);
    const auto earlier = _unfinishedActions;
    _unfinishedActions.push_back(token);
    while (!std::ranges::all_of(earlier, hasEnded)) co_await NextFrame();
    co_await std::move(action);
}

void ReelSetStrategy::Handle_NETWORK_REQUEST_FAILED() {
    if (!_awaitsStop) return;
    SlamStopped = true;
    StartRoutine(StopSpin());
}

Routine ReelSetStrategy::StartReels() {
    Game().AreReelsTurning = true;
    SlamStopped = false;
    _spinStart = Now();
    DispatchEvent(ArtEvent::BEGIN_SPIN);
    for (const auto& landing : ReelLandingStrategies)
        if (landing) landing->Reset(); // null if a script has destroyed the strategy
    for (size_t i = 0; i < StartSpinReelOrder.size(); ++i) {
        const int32_t reel = StartSpinReelOrder[i];
        if (IsLocked(reel)) continue;
        DispatchEvent(ArtEvent::REEL_STARTED, reel);
        const auto& started = SlotReelStrategies.at(static_cast<size_t>(reel));
        started->StartRoutine(started->StartSpin());
        const float delay = DelayAt(StartSpinDelays, i);
        if (delay > 0 && i + 1 < StartSpinReelOrder.size()) co_await TimeSpan::FromSeconds(delay);
    }
    for (const auto& sound : ReelStopSoundStrategies)
        if (sound) sound->Reset();
    co_await NextFrame();
}

Routine ReelSetStrategy::WaitUntil(TimeSpan time) {
    while (Now() < time && !SlamStopped) co_await NextFrame();
}

Routine ReelSetStrategy::StopReels() {
    Game().AreReelsTurning = false;
    _stoppedReels = 0;
    DispatchEvent(ArtEvent::MID_SPIN);
    const auto spin = SpinModel();
    if (!spin || spin->ReelsBySymbolIndex.empty()) co_return;
    co_await WaitUntil(_spinStart + TimeSpan::FromSeconds(MinimumStopSpinDelay));

    if (AreReelsRandomlyStopping)
        for (size_t left = StopSpinReelOrder.size(); left > 1; --left)
            std::swap(StopSpinReelOrder[left - 1],
                      StopSpinReelOrder[static_cast<size_t>(Game().Random.Range(0, static_cast<int32_t>(left) - 1))]);
    const std::vector<int32_t> order = StopSpinReelOrder;
    const auto self = RefTo(this); // a script may destroy this strategy while the reels stop
    for (size_t i = 0; i < order.size(); ++i) {
        const auto number = static_cast<size_t>(order[i]);
        const Handle<SlotReelStrategy> reel = SlotReelStrategies.at(number);
        const bool isTurning = reel && reel->ReelSpinStrategy && reel->ReelSpinStrategy->IsSpinning;
        if (IsLocked(order[i]) && !isTurning) { // a reel that was locked while spinning still has to stop
            ++_stoppedReels;
            continue;
        }
        reel->StopSpinReelOrderIndex = static_cast<int32_t>(i);
        reel->StartRoutine(reel->StopSpin(
            OutcomeOf(*spin, number, number), [self](SlotReelStrategy& r) { self->ReelStoppedCompleteCallback(r); },
            [self](SlotReelStrategy& r) { self->StartRoutine(self->PlayReelStopSound(&r)); }));
        DispatchEvent(ArtEvent::REEL_STOPPING, RefTo(reel.Get()));
        DispatchEvent(CoreEvents::REEL_STOPPING, RefTo(reel.Get()));
        if (i + 1 == order.size() || SlamStopped) continue;
        co_await WaitUntil(Now() + TimeSpan::FromSeconds(GetNextStopDelayTime(static_cast<int32_t>(i))));
        if (SlamStopped) StopAnticipationEffect();
    }
    while (_stoppedReels < order.size()) co_await NextFrame();
    RemoveSymbolFromPadding();
    DispatchEvent(ArtEvent::END_SPIN);
    co_await NextFrame();
}

void ReelSetStrategy::ForceSlamStop() {
    SlamStopped = true;
    DispatchEvent(ArtEvent::SLAMSTOP_PRESSED);
}

// Returns the longest delay that any anticipation strategy requests.
float ReelSetStrategy::GetNextStopDelayTime(int32_t orderIndex) {
    const float usual = DelayAt(StopSpinDelays, static_cast<size_t>(orderIndex));
    float longest = usual;
    for (const auto& other : ReelSetAnticipationStrategies)
        if (other && !IsIgnored(*other))
            longest = std::max(longest, other->GetNextStopDelayTime(usual, *this, orderIndex));
    return longest;
}

void ReelSetStrategy::ReelStoppedCompleteCallback(SlotReelStrategy& reel) {
    ++_stoppedReels; // counted first, because the calls below may throw
    // The loops here and below use copies, because scripts may change the lists.
    for (const auto& landing : std::vector(ReelLandingStrategies))
        if (landing) landing->OnLand(reel);
    DispatchEvent(CoreEvents::REEL_STOPPED, RefTo(&reel));
    DispatchEvent(ArtEvent::REEL_STOPPED, RefTo(&reel));
    for (const auto& highlight : std::vector(SlotReelHighlightStrategies))
        if (highlight) highlight->HighlightReel(reel);
    ShowAnticipationEffect(reel.StopSpinReelOrderIndex);
}

// Shows the anticipation effects on the reel that stops next.
void ReelSetStrategy::ShowAnticipationEffect(int32_t orderIndex) {
    if (SlamStopped) return;
    const auto next = static_cast<size_t>(orderIndex) + 1;
    float delay = 0;
    for (const auto& other : std::vector(ReelSetAnticipationStrategies)) {
        if (!other || IsIgnored(*other)) continue;
        const float wanted = other->GetNextStopDelayTime(delay, *this, orderIndex);
        if (wanted != delay && next < StopSpinReelOrder.size())
            other->ShowAnticipationEffect(*SlotReelStrategies.at(static_cast<size_t>(StopSpinReelOrder[next])), *this,
                                          orderIndex + 1);
        delay = wanted;
    }
}
void ReelSetStrategy::StopAnticipationEffect() {
    for (const auto& other : std::vector(ReelSetAnticipationStrategies))
        if (other) other->StopAnticipationEffect();
}

Routine ReelSetStrategy::PlayReelStopSound(Handle<SlotReelStrategy> reel) {
    if (PlayReelStopSoundDelay > 0) co_await TimeSpan::FromSeconds(PlayReelStopSoundDelay);
    std::string ownSound;
    for (const auto& sound : std::vector(ReelStopSoundStrategies)) {
        if (!sound || IsIgnored(*sound)) continue;
        ownSound = sound->FindReelStopSoundName(*reel);
        if (!ownSound.empty()) PlaySound(ownSound);
    }
    const auto count = static_cast<int32_t>(ReelStopSoundNames.size());
    if (count == 0 || (!ownSound.empty() && !PlayDefaultWithAlternateSounds)) co_return;
    const int32_t chosen = RandomizeReelStopSounds ? Game().Random.Range(0, count - 1) : reel->ReelIndex;
    if (chosen >= 0 && chosen < count) PlaySound(ReelStopSoundNames[static_cast<size_t>(chosen)]);
}

void ReelSetStrategy::PlaySound(const std::string& name) const {
    DispatchEvent(CoreEvents::SOUND_EVENT,
                  SoundEventData{.SoundName = name, .Volume = ReelIndexVolume, .Replace = false});
}

Routine ReelSetStrategy::DisplayOutcome() {
    if (const auto spin = SpinModel())
        for (size_t i = 0; i < std::min(spin->ReelsBySymbolIndex.size(), SlotReelStrategies.size()); ++i)
            SlotReelStrategies[i]->DisplayOutcome(OutcomeOf(*spin, i, i));
    co_await NextFrame();
}

void ReelSetStrategy::Reset() {
    for (const auto& reel : SlotReelStrategies) reel->Reset();
    StartRoutine(DisplayOutcome());
}

void ReelSetStrategy::PositionForIntro() {
    for (const int32_t reel : IntroStartReelOrder) SlotReelStrategies.at(static_cast<size_t>(reel))->PositionForIntro();
}
Routine ReelSetStrategy::PlayIntro() { return PlayOneByOne(&SlotReelStrategy::PlayIntro); }
Routine ReelSetStrategy::PlayOutro() { return PlayOneByOne(&SlotReelStrategy::PlayOutro); }

Routine ReelSetStrategy::PlayOneByOne(Routine (SlotReelStrategy::*play)()) {
    co_await TimeSpan::FromSeconds(IntroStartDelay);
    for (size_t i = 0; i < IntroStartReelOrder.size(); ++i) {
        const auto& reel = SlotReelStrategies.at(static_cast<size_t>(IntroStartReelOrder[i]));
        reel->StartRoutine(((*reel).*play)());
        const float delay = DelayAt(IntroStartReelsDelays, i);
        if (delay > 0 && i + 1 < IntroStartReelOrder.size()) co_await TimeSpan::FromSeconds(delay);
        co_await NextFrame();
    }
}

Routine ReelSetStrategy::Fade(Words words) {
    std::vector<RoutineId> fading;
    for (const auto& reel : SlotReelStrategies) fading.push_back(reel->StartRoutine(reel->Fade(words)));
    co_await TimeSpan::FromSeconds(Word(words, 0, 0.0f));
    for (const RoutineId each : fading) co_await Game().WhenEnded(each);
}

void ReelSetStrategy::ChangeActiveReelStrip(const Words& words) {
    ActiveReel = Word(words, 0, ActiveReel);
    const int32_t onlyReel = Word(words, 1, -1);
    const size_t begin = onlyReel < 0 ? 0 : static_cast<size_t>(onlyReel);
    const size_t end = onlyReel < 0 ? SlotReelStrategies.size() : std::min(begin + 1, SlotReelStrategies.size());
    if (begin >= end || !Game().Models.Get<SpinMetaDataModelStrategy>(SpinMetaDataModelStrategyName)) return;
    const Strip strip = FindStrip(ActiveReel, end);
    for (size_t i = begin; i < end; ++i) SlotReelStrategies[i]->ReelSpinStrategy->SetReelStrip(strip[i]);
}

void ReelSetStrategy::DisplaySubSymbols(const Words& words) {
    for (const auto& reel : SlotReelStrategies)
        if (reel) reel->DisplaySubSymbols(Word(words, 0, false));
}

} // namespace ZodaDerira2::Strategies
