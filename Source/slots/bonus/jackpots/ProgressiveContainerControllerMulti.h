#pragma once
// The panel above the reels that shows a machine's jackpots, one number for each level. It lights up the level that the
// current bet may win, and reports it to the reels (PROGRESSIVE_TIER_CHANGED).
//
//     {"type": "ProgressiveContainerControllerMulti", "animator": "Panel", "ProgressiveLevelActiveReels": [3, 5],
//      "ProgressiveTextObjects": [{"Level": 1, "TextObject": "Small"}, {"Level": 2, "TextObject": "Large"}], …}
//
//     panel.Initialize();                         // once the jackpots are there
#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

struct ProgressiveTextToLevel {
    static void Describe(DescriptionOf<ProgressiveTextToLevel>& type);
    int32_t Level = 0;
    Handle<Label> TextObject;
};

class ProgressiveContainerControllerMulti final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveContainerControllerMulti>& type);

    void Initialize();
    void SetBetLevel(int64_t totalBet);
    void ShowWinCelebration() { Trigger("JackpotCelebration"); }
    void EndWinCelebration() { Trigger("JackpotCelebrationDone"); }

private:
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);
    void Handle_INIT_COMPLETE_VIEW_UNLOCK();
    void Trigger(const std::string& name) const {
        if (animator && !name.empty()) animator->SetTrigger(name);
    }

    Handle<Animator> animator;
    std::vector<ProgressiveTextToLevel> ProgressiveTextObjects;
    std::vector<Color> ProgressiveLevelColors;
    std::vector<int32_t> ProgressiveLevelActiveReels; // how many reels each level takes

    EventsGroup _events;
    int32_t _currentLevel = 0;
    bool _hasNewReels = false; // true for reels of another stage, which don't know the level yet
};

// Templates that were made for other panels may have these two. Neither does anything.
class ProgressiveContainerController final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveContainerController>& type);
};
class ProgressiveWinner final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveWinner>& type);
};

} // namespace ZodaDerira2
