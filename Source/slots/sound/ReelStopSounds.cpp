#include "slots/sound/ReelStopSounds.h"

#include "slots/reels/SlotReelStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ReelStopSoundConfiguration, AViewStrategy, (SoundName, FireCustomEvent, ValidIndices, MinimumSymbolCount),
            (), "SoundNames")
QZ_STRATEGY(ReelStopSoundStrategy, AReelStopSoundStrategy,
            (SymbolName, SymbolNames, CombinedSymbolsList, SoundConfigurations, CurrentSoundConfigurationsIndex),
            (Enable, Disable))
QZ_STRATEGY(MultiSymbolReelStopSoundStrategy, ReelStopSoundStrategy, (), ())
QZ_STRATEGY(MultiSlotsReelStopSoundStrategy, ReelStopSoundStrategy, (MultiSlotsReelSetUtilityStrategy), (),
            "AudioTriggerAmount")
QZ_STRATEGY(BrisvaneReelStopSoundStrategy, ReelStopSoundStrategy, (), ())

static int32_t CountOf(const SlotReelStrategy& reel, const Words& names) {
    int32_t count = 0;
    for (const std::string& name : names) count += reel.SymbolCount(name);
    return count;
}
static bool IsEnough(int32_t count, const ReelStopSoundConfiguration& rung) {
    return static_cast<float>(count) >= rung.MinimumSymbolCount;
}

const ReelStopSoundConfiguration* ReelStopSoundStrategy::NextRung() const {
    const int32_t next = CurrentSoundConfigurationsIndex;
    return next >= 0 && next < std::ssize(SoundConfigurations) ? SoundConfigurations[static_cast<size_t>(next)].Get()
                                                               : nullptr;
}
const ReelStopSoundConfiguration* ReelStopSoundStrategy::NextRungOn(const SlotReelStrategy& reel) const {
    const Rung* rung = NextRung();
    if (!rung) return nullptr;
    const auto& valid = rung->ValidIndices;
    return std::ranges::find(valid, reel.StopSpinReelOrderIndex) != valid.end() ? rung : nullptr;
}

bool ReelStopSoundStrategy::HasEnoughNamedSymbols(const SlotReelStrategy& reel, const Rung& rung) const {
    return IsEnough(reel.SymbolCount(SymbolName), rung) || IsEnough(CountOf(reel, SymbolNames), rung);
}
bool ReelStopSoundStrategy::HasEnoughCombinedSymbols(const SlotReelStrategy& reel, const Rung& rung) const {
    return !CombinedSymbolsList.empty() && IsEnough(CountOf(reel, CombinedSymbolsList), rung);
}

std::string ReelStopSoundStrategy::Climb(SlotReelStrategy& reel, const Rung& rung) {
    ++CurrentSoundConfigurationsIndex;
    reel.ReelStopSoundTriggered = true;
    return rung.SoundName;
}
std::string ReelStopSoundStrategy::ClimbAndSendEvent(SlotReelStrategy& reel, const Rung& rung) {
    const std::string sound = Climb(reel, rung);
    if (!rung.FireCustomEvent.empty()) DispatchEvent(rung.FireCustomEvent, reel.ReelIndex);
    return sound;
}

std::string ReelStopSoundStrategy::FindReelStopSoundName(SlotReelStrategy& reel) {
    const Rung* rung = _isDisabled ? nullptr : NextRungOn(reel);
    if (!rung) return {};
    if (HasEnoughNamedSymbols(reel, *rung)) return ClimbAndSendEvent(reel, *rung);
    return HasEnoughCombinedSymbols(reel, *rung) ? Climb(reel, *rung) : std::string();
}

std::string MultiSymbolReelStopSoundStrategy::FindReelStopSoundName(SlotReelStrategy& reel) {
    const Rung* rung = NextRungOn(reel);
    return rung && IsEnough(CountOf(reel, SymbolNames), *rung) ? ClimbAndSendEvent(reel, *rung) : std::string();
}

void MultiSlotsReelStopSoundStrategy::Reset() {
    ReelStopSoundStrategy::Reset();
    _reelsWithSound = 0;
}
std::string MultiSlotsReelStopSoundStrategy::FindReelStopSoundName(SlotReelStrategy& reel) {
    reel.ReelStopSoundTriggered = false;
    if (!MultiSlotsReelSetUtilityStrategy) return {};
    const int32_t reels = MultiSlotsReelSetUtilityStrategy->TotalReelsPerReelSet();
    if (reels > 0 && reel.ReelIndex % reels == 0) Reset();
    const Rung* rung = NextRungOn(reel);
    if (!rung) return {};
    if (!reel.Contains(SymbolName)) return HasEnoughCombinedSymbols(reel, *rung) ? Climb(reel, *rung) : std::string();
    if (!IsEnough(_reelsWithSound, *rung)) return {};
    ++_reelsWithSound;
    ++CurrentSoundConfigurationsIndex;
    return rung->SoundName; // ReelStopSoundTriggered stays false, so the reel shows no animations or effects
}

std::string BrisvaneReelStopSoundStrategy::FindReelStopSoundName(SlotReelStrategy& reel) {
    reel.ReelStopSoundTriggered = false;
    const Rung* rung = NextRung();
    if (!rung) return {};
    const bool hasNamed = !SymbolName.empty() && IsEnough(reel.SymbolCount(SymbolName), *rung);
    return hasNamed || HasEnoughCombinedSymbols(reel, *rung) ? Climb(reel, *rung) : std::string();
}

} // namespace ZodaDerira2::Strategies
