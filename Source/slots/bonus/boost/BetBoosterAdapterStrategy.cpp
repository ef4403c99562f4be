#include "slots/bonus/boost/BetBoosterAdapterStrategy.h"

#include "slots/bonus/boost/BetTierHelpers.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BetBoosterAdapterStrategy, SubSymbolAdapterStrategy, (LandedIdleState, SubsymbolCelebrationTime),
            (PlaySubsymbolCelebration))

void BetBoosterOverlaySubStrategy::Describe(DescriptionOf<BetBoosterOverlaySubStrategy>& type) {
    type.Base<SubSymbolOverlayStrategy>();
    type.Constructor<>();
    type.Field("BetBoosterAdapter", &BetBoosterOverlaySubStrategy::SubSymbolAdapter);
    type.Mark(IgnoredKeys{{"BetBoosterSymbolName"}});
}

void BetBoosterAdapterStrategy::FinalizeStrategy() {
    SubSymbolAdapterStrategy::FinalizeStrategy();
    On(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED, &BetBoosterAdapterStrategy::OnCurrentBetTierChange);
    DispatchEvent(CoreEvents::BETBOOSTER_BROADCASTTIERS);
}

std::optional<NumberRows> BetBoosterAdapterStrategy::ReadLookIndexes() {
    const auto model = Model<BoostSubsymbolSpinModelStrategy>();
    const bool isNew = model != std::exchange(_lastModel, model);
    NumberRows looks = model && isNew ? model->BoostSubSymbolOverlay : NumberRows();
    for (Numbers& reel : looks)
        for (int32_t& count : reel) count = count > 0 ? 0 : -1; // index 0, because LooksToUse() returns a single look
    return looks;
}

// A list of at most three looks begins with tier 1, because tier 0 isn't boosted.
Ref<SceneObject> BetBoosterAdapterStrategy::LookOfTier() const {
    const int32_t index = _looks.size() <= 3 ? _tier - 1 : _tier;
    return index >= 0 && index < std::ssize(_looks) ? _looks[static_cast<size_t>(index)] : nullptr;
}

void BetBoosterAdapterStrategy::OnCurrentBetTierChange(const Value& data) {
    if (!data.Is<BetTierInfo>() || data.As<BetTierInfo>()._tierId == _tier) return;
    _tier = data.As<BetTierInfo>()._tierId;
    if (_factory) _factory->SetNewAsset(LookOfTier(), true, 0);
}

Routine BetBoosterAdapterStrategy::PlaySubsymbolCelebration() {
    QzLogger::LogNormal("Slots", "Play subsymbol celebration");
    if (WonByBoost(Values()) == 0) {
        co_await NextFrame();
        co_return;
    }
    DispatchEvent(ArtEvent::SUBSYMBOL_CELEBRATION);
    co_await TimeSpan::FromSeconds(SubsymbolCelebrationTime);
}

} // namespace ZodaDerira2::Strategies
