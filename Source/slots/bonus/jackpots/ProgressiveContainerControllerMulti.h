#pragma once
// The panel above the reels that shows the amount of each jackpot level. It highlights the level that the current bet
// can win, and reports this level to the reels (PROGRESSIVE_TIER_CHANGED).
//
//     {"type": "ProgressiveContainerControllerMulti", "animator": "Panel", "ProgressiveLevelActiveReels": [3, 5],
//      "ProgressiveTextObjects": [{"Level": 1, "TextObject": "Small"}, {"Level": 2, "TextObject": "Large"}], …}
//
//     panel.Initialize();                         // after the jackpots have been loaded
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
    std::vector<int32_t> ProgressiveLevelActiveReels; // for each level, the number of reels on which it can be won

    EventsGroup _events;
    int32_t _currentLevel = 0;
    bool _hasNewReels = false; // the reels of a new stage haven't received the level yet
};

// The following two components do nothing. They exist because templates for other panels may contain them.
class ProgressiveContainerController final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveContainerController>& type);
};
class ProgressiveWinner final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveWinner>& type);
};

} // namespace ZodaDerira2
