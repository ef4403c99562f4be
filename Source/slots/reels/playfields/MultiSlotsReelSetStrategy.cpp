#include "slots/reels/playfields/MultiSlotsReelSetStrategy.h"

#include "slots/strategies/InTurn.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AMultiSlotsReelsLockedStrategy, AViewStrategy, (MultiSlotsReelSetUtilityStrategy),
            (OnStartSpin, OnStopSpin))
QZ_STRATEGY(MultiSlotsReelSetStrategy, ReelSetStrategy, (ReelsLockedStrategies), ())

Routine MultiSlotsReelSetStrategy::Init() {
    for (const auto& other : ReelsLockedStrategies)
        if (other && other->MultiSlotsReelSetUtilityStrategy)
            other->MultiSlotsReelSetUtilityStrategy->Init(static_cast<int32_t>(SlotReelStrategies.size()));
    co_await InTurn(ReelsLockedStrategies, &AMultiSlotsReelsLockedStrategy::Init, SlotReelStrategies);
    co_await ReelSetStrategy::Init();
}

Routine MultiSlotsReelSetStrategy::StartReels() {
    co_await InTurn(ReelsLockedStrategies, &AMultiSlotsReelsLockedStrategy::OnStartSpin);
    co_await ReelSetStrategy::StartReels();
}

Routine MultiSlotsReelSetStrategy::StopReels() {
    co_await ReelSetStrategy::StopReels();
    co_await InTurn(ReelsLockedStrategies, &AMultiSlotsReelsLockedStrategy::OnStopSpin);
}

Routine MultiSlotsReelSetStrategy::WaitForReelStopCompletion(Handle<SlotReelStrategy> reel) {
    co_await InTurn(ReelsLockedStrategies, &AMultiSlotsReelsLockedStrategy::OnReelStop, reel);
    ReelSetStrategy::ReelStoppedCompleteCallback(*reel);
}

} // namespace ZodaDerira2::Strategies
