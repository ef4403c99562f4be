#include "slots/wins/BrisvaneDiamonds.h"

#include "engine/animation/Animator.h"

namespace ZodaDerira2::Strategies {

static void DescribeDiamonds(TypeDescription& type, const void* member) {
    static constexpr const char* cKeys[] = {"BrisvanePlusOneSymbol", "BrisvanePlusTwoSymbol",
                                            "BrisvanePlusThreeSymbol"};
    for (size_t i = 0; i < std::size(cKeys); ++i)
        type.Field(cKeys[i], StorageOf<std::string>::cStorage, Qz::Detail::OffsetOf(member) + i * sizeof(std::string));
}

void BrisvaneDiamondsReelSubStrategy::Describe(DescriptionOf<BrisvaneDiamondsReelSubStrategy>& type) {
    using Self = BrisvaneDiamondsReelSubStrategy;
    type.Base<AnimateSymbolsInReelSubStrategy>();
    type.Constructor<>();
    const auto diamonds = &Self::_diamonds;
    DescribeDiamonds(type, &diamonds);
    QZ_EACH(QZ_RECORD_FIELD, Animator, SmokingHotLimit, OnFireLimit, YouGotItLimit, SmokingHotEventName,
            OnFireEventName, YouGotItEventName, FinalReelSlotIndex, FinalReelSlotDelayLengthWin,
            FinalReelSlotDelayLengthLose)
    type.Mark(IgnoredKeys{{"ProgressiveMessageEvents", "AnticipationThreshold", "SlotReelFXBundleName"}});
}

void BrisvaneDiamondsReelSetAnticipationStrategy::Describe(
    DescriptionOf<BrisvaneDiamondsReelSetAnticipationStrategy>& type) {
    type.Base<ReelSetAnticipationStrategy>();
    type.Constructor<>();
    const auto diamonds = &BrisvaneDiamondsReelSetAnticipationStrategy::_diamonds;
    DescribeDiamonds(type, &diamonds);
    type.Mark(IgnoredKeys{{"FinalReelSlotIndex"}});
}

// Named values that all reels share during a spin.
static constexpr const char* cTotal = "CurrentBrisvaneAmount";
static constexpr const char* cMissing = "CurrentTransitionThreshold"; // diamonds until the next message
static constexpr const char* cHasMessage = "AreEventsDispatched";

void BrisvaneDiamondsReelSubStrategy::ResetCount() {
    Values().Set(cTotal, 0);
    Values().Set(cMissing, SmokingHotLimit);
    Values().Set(cHasMessage, false);
}

void BrisvaneDiamondsReelSubStrategy::Init(SlotReelStrategy& reel) {
    AnimateSymbolsInReelSubStrategy::Init(reel);
    ResetCount();
}

Routine BrisvaneDiamondsReelSubStrategy::OnReelStart() {
    ResetCount();
    return AnimateSymbolsInReelSubStrategy::OnReelStart();
}

Routine BrisvaneDiamondsReelSubStrategy::OnReelStop() {
    CountDiamonds();
    co_await AnimateSymbolsInReelSubStrategy::OnReelStop();
    if (SlotReelStgy->ReelIndex != FinalReelSlotIndex) co_return;
    // Waits for the other reels. After a slam stop, they land in any order, but less than 2 * MiddleSpinTime apart.
    if (_isSlamStopped)
        co_await TimeSpan::FromSeconds(2 * SlotReelStgy->ReelSpinStrategy->ConfigurationData->MiddleSpinTime);
    co_await ShowResult(Values().Get<int32_t>(cTotal));
}

void BrisvaneDiamondsReelSubStrategy::CountDiamonds() {
    int32_t found = 0;
    for (const auto& symbol : SlotReelStgy->SlotSymbolStrategies) {
        if (symbol->RowIndex < 0 || symbol->CurrentSymbolName.empty()) continue;
        const auto diamond = std::ranges::find(_diamonds, symbol->CurrentSymbolName);
        if (diamond != _diamonds.end()) found += static_cast<int32_t>(diamond - _diamonds.begin()) + 1;
    }
    const int32_t total = Values().Get<int32_t>(cTotal) + found;
    const int32_t missing = Values().Get<int32_t>(cMissing) - found;
    Values().Set(cTotal, total);
    if (missing > 0 || total < 1 || SlotReelStgy->ReelIndex == FinalReelSlotIndex) {
        Values().Set(cMissing, missing);
    } else if (total >= OnFireLimit) { // cMissing doesn't change: the message repeats after as many diamonds
        ShowMessage(OnFireEventName);
    } else if (total >= SmokingHotLimit) {
        ShowMessage(SmokingHotEventName);
        Values().Set(cMissing, OnFireLimit - total);
    }
}

void BrisvaneDiamondsReelSubStrategy::ShowMessage(const std::string& trigger) const {
    if (_isSlamStopped) return;
    SetAnimatorTrigger(trigger);
    Values().Set(cHasMessage, true);
}

Routine BrisvaneDiamondsReelSubStrategy::ShowResult(int32_t total) {
    if (total >= std::max(YouGotItLimit, OnFireLimit)) {
        PlaySound("BV_You_Won_message");
        SetAnimatorTrigger(YouGotItEventName);
        co_await TimeSpan::FromSeconds(FinalReelSlotDelayLengthWin);
    } else if (Values().Get<bool>(cHasMessage) && total >= std::min(OnFireLimit, SmokingHotLimit)) {
        co_await TimeSpan::FromSeconds(FinalReelSlotDelayLengthLose);
        SetAnimatorTrigger("Return");
    }
}

void BrisvaneDiamondsReelSubStrategy::SetAnimatorTrigger(const std::string& trigger) const {
    if (auto* animator = Animator ? Animator->Get<Engine::Animator>() : nullptr) animator->SetTrigger(trigger);
}

int32_t BrisvaneDiamondsReelSetAnticipationStrategy::CountDiamondsOn(const SlotReelStrategy& reel) const {
    int32_t count = 0;
    for (size_t i = 0; i < _diamonds.size(); ++i)
        if (!_diamonds[i].empty()) count += static_cast<int32_t>(i + 1) * reel.SymbolCount(_diamonds[i]);
    return count;
}

float BrisvaneDiamondsReelSetAnticipationStrategy::GetNextStopDelayTime(float baseDelay, ReelSetStrategy& reelSet,
                                                                        int32_t stopSpinReelOrderIndex) {
    int32_t count = 0;
    for (size_t place = 0; place <= static_cast<size_t>(stopSpinReelOrderIndex); ++place)
        count +=
            CountDiamondsOn(*reelSet.SlotReelStrategies.at(static_cast<size_t>(reelSet.StopSpinReelOrder.at(place))));
    return count < AnticipationThreshold ? baseDelay : baseDelay + AnticipationDelay;
}

Routine BrisvaneDiamondsReelSetAnticipationStrategy::Anticipate(Handle<SlotReelStrategy> reel, Handle<ReelSetStrategy>,
                                                                int32_t) {
    PlaySound(AnticipationSoundName);
    const auto spin = Model<SpinModelStrategy>();
    const auto index = static_cast<size_t>(reel->ReelIndex);
    if (!spin || index >= spin->ReelsBySymbolIndex.size()) co_return;
    // The choice of the effect depends on the symbols that the reel is going to show.
    reel->ReelBySymbolIndex = spin->ReelsBySymbolIndex[index];
    const bool isWon = static_cast<float>(CountDiamondsOn(*reel)) >= MinimumTriggeringSymbolCount;
    const Words& events = isWon ? AnticipationWinPathNames : AnticipationLosePathNames;
    if (!events.empty()) DispatchEvent(events[index < events.size() ? index : 0]);
    co_await TimeSpan::FromSeconds(AnticipationDelay);
}

} // namespace ZodaDerira2::Strategies
