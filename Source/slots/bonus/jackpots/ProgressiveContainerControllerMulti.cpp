#include "slots/bonus/jackpots/ProgressiveContainerControllerMulti.h"

#include "engine/templates/IgnoredKeys.h"
#include "slots/bonus/jackpots/ClassicProgressiveController.h"
#include "slots/bonus/jackpots/ProgressivePoolCounterView.h"

namespace ZodaDerira2 {

QZ_RECORD(ProgressiveTextToLevel, Level, TextObject)
QZ_COMPONENT_IGNORING(ProgressiveContainerControllerMulti, Component,
                      (animator, ProgressiveTextObjects, ProgressiveLevelColors, ProgressiveLevelActiveReels),
                      "hudItem", "helpDialogPath", "ProgressiveLevelStateNames", "ProgressiveAudioNames")
QZ_COMPONENT_IGNORING(ProgressiveContainerController, Component, (), "RemoteWinner", "animator", "progressiveTicker",
                      "helpDialogPath")
QZ_COMPONENT(ProgressiveWinner, Component)

static constexpr int32_t cLevelsWithSound = 3;

void ProgressiveContainerControllerMulti::Initialize() {
    SlotGame& game = SlotGame::Of(*this);
    if (ProgressiveTextObjects.empty())
        QzLogger::LogError("Progressives", "[ProgressiveTextObjects] No Progressive Text Defined.");
    for (const auto& [level, pool] : game.Service<ClassicProgressiveController>().GetProgressivePoolsToLevel()) {
        const auto text = std::ranges::find(ProgressiveTextObjects, level, &ProgressiveTextToLevel::Level);
        if (text == ProgressiveTextObjects.end() || !text->TextObject) continue;
        SceneObject& object = text->TextObject->Owner();
        auto* counter = object.Get<ProgressivePoolCounterView>(); // may exist from an earlier stage
        (counter ? *counter : object.Add<ProgressivePoolCounterView>()).SetPool(pool);
    }
    _hasNewReels = true;
    using Self = ProgressiveContainerControllerMulti;
    _events = EventsGroup(game.Events);
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER_COMPLETE, HandlerOf(this, &Self::Handle_CHANGE_WAGER_COMPLETE));
    _events.RegisterEvent(CoreEvents::INIT_COMPLETE_VIEW_UNLOCK,
                          HandlerOf(this, &Self::Handle_INIT_COMPLETE_VIEW_UNLOCK));
}

void ProgressiveContainerControllerMulti::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    if (data.Is<BetResponse>()) SetBetLevel(data.As<BetResponse>()._totalBet);
}

void ProgressiveContainerControllerMulti::Handle_INIT_COMPLETE_VIEW_UNLOCK() {
    SetBetLevel(SlotGame::Of(*this).Service<WagerController>().GetTotalWager());
}

void ProgressiveContainerControllerMulti::SetBetLevel(int64_t totalBet) {
    SlotGame& game = SlotGame::Of(*this);
    const auto display = game.Service<ClassicProgressiveController>().GetTierDisplayForWager(totalBet);
    const int32_t level = display ? display->Level : 0;
    const bool isNew = level != std::exchange(_currentLevel, level), isSent = !std::exchange(_hasNewReels, false);
    if (!isNew && isSent) return;
    const auto at = static_cast<size_t>(level - 1); // level 0 wraps around to an out-of-range index
    if (at < ProgressiveLevelActiveReels.size() && at < ProgressiveLevelColors.size())
        game.Events->DispatchEvent(
            CoreEvents::PROGRESSIVE_TIER_CHANGED,
            std::vector<Value>{level, ProgressiveLevelActiveReels[at], ProgressiveLevelColors[at], true});
    if (!isNew) return;
    if (display) Trigger(display->BetAnimation); // also at level 0, for bets that can't win a jackpot
    if (level >= 1 && level <= cLevelsWithSound)
        game.Service<ClassicProgressiveController>().PlaySound(
            "Prefabs/Dialogs/Meta/ProgressivePlatform/Audio/SFX_prog_activateL" + std::to_string(level));
}

} // namespace ZodaDerira2
