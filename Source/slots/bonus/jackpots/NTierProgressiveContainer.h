#pragma once
// The panel for jackpots that depend on the bet. It shows what is in each of them, and what the player has won.
//
//     {"type": "NTierProgressiveContainer", "WinContainer": "Won", "WinTiers": ["Won/Small", "Won/Large"],
//      "WinAmount": "Won/Amount:Label", "WinAcceptButton": "Won/Collect",
//      "ProgressiveTextObjects": [{"ProgressiveId": "gold_1", "TextObject": ["Small:Label"]}, …]}
//
// "InvokeJackpotWin" shows the win of the last reply; "CollectJackpotWin" pays it and hides it again. Players who leave
// before they have collected a win still get it.
#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "slots/bonus/jackpots/ProgressivePoolCounterView.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/model/JackpotModels.h"

namespace ZodaDerira2 {

struct ProgressiveTextObject {
    static void Describe(DescriptionOf<ProgressiveTextObject>& type);
    std::string ProgressiveId;
    std::vector<Handle<Label>> TextObject;
};

class NTierProgressiveContainer final : public Component {
public:
    static void Describe(DescriptionOf<NTierProgressiveContainer>& type);
    void Enabled() override; // continues to show a win that was interrupted
    void Disabled() override;

private:
    Routine BuildProgressives();
    void AddCounters(const Ref<IProgressivePool>& pool);

    void Handle_InvokeJackpotWin() { StartRoutine(ShowWin()); }
    void Handle_CollectJackpotWin();
    void Handle_ProgressiveBetTierChanged(const Value& data);
    Routine ShowWin();
    void ShowLevel();
    Routine HideWinLater();
    void Dispatch(const std::string& event) const { SlotGame::Of(*this).Events->DispatchEvent(event); }

    std::vector<ProgressiveTextObject> ProgressiveTextObjects;
    Handle<SceneObject> WinContainer, WinAcceptButton;
    std::vector<Handle<SceneObject>> WinTiers;        // one for each level
    std::vector<Handle<Label>> WinAmountByTierObject; // the amounts of the levels; levels without one use WinAmount
    Handle<Label> WinAmount;
    float postCelebrationDelay = 1; // from collecting the win until it is hidden

    EventsGroup _events;
    // Each with the id of its pool.
    std::vector<std::pair<std::string, Handle<ProgressivePoolCounterView>>> _counters;
    Words _winSounds; // by level
    Ref<ModelStrategies::NTierProgressiveWinModelStrategy> _won;
    Ref<ShownClaim> _claim; // null once it is collected
    bool _isBuilt = false;
    bool _isWinComing = false; // it has been announced, but isn't shown yet
};

// Plays an animation of the object's Animator for the level that the bet has reached.
//
//     {"type": "ProgressiveTierEffectsContainer", "BetAnimationNames": ["Small", "Large"]}
class ProgressiveTierEffectsContainer final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveTierEffectsContainer>& type);
    void Created() override;

private:
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);

    Words BetAnimationNames;
    bool usingAnimationSendsEvent = false; // the names are events, one for each bet
    Handle<Animator> animator;             // null: the object's own
    EventsGroup _events;
};

} // namespace ZodaDerira2
