#pragma once
// The panel for jackpots that depend on the bet. It shows the amount of each jackpot, and the jackpots that the player
// wins.
//
//     {"type": "NTierProgressiveContainer", "WinContainer": "Won", "WinTiers": ["Won/Small", "Won/Large"],
//      "WinAmount": "Won/Amount:Label", "WinAcceptButton": "Won/Collect",
//      "ProgressiveTextObjects": [{"ProgressiveId": "gold_1", "TextObject": ["Small:Label"]}, …]}
//
// The event "InvokeJackpotWin" shows the win in the last reply. "CollectJackpotWin" pays and hides the win. Wins are
// also paid if the player leaves without collecting them.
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
    void Enabled() override; // resumes an interrupted win
    void Disabled() override;

private:
    Routine BuildProgressives();
    void AddCounters(const Ref<IProgressivePool>& pool);

    void Handle_InvokeJackpotWin() { StartRoutine(ShowWin()); }
    void Handle_CollectJackpotWin();
    void Handle_ProgressiveBetTierChanged(const Value& data);
    Routine ShowWin();
    void ShowWinContainer();
    Routine HideWinLater();
    void Dispatch(const std::string& event) const { SlotGame::Of(*this).Events->DispatchEvent(event); }

    std::vector<ProgressiveTextObject> ProgressiveTextObjects;
    Handle<SceneObject> WinContainer, WinAcceptButton;
    std::vector<Handle<SceneObject>> WinTiers;        // objects to show, one for each level
    std::vector<Handle<Label>> WinAmountByTierObject; // labels, one for each level; further levels use WinAmount
    Handle<Label> WinAmount;
    float postCelebrationDelay = 1; // seconds between collecting and hiding the win

    EventsGroup _events;
    // The counters, with the ids of their pools. Their amounts depend on the current bet.
    std::vector<std::pair<std::string, Handle<ProgressivePoolCounterView>>> _counters;
    Words _winSounds; // one for each level
    Ref<ModelStrategies::NTierProgressiveWinModelStrategy> _won;
    Ref<ShownClaim> _claim; // null if there is no uncollected win
    bool _isBuilt = false;
    bool _isWinComing = false; // the win has been announced, but isn't shown yet
};

// Plays an animation for the jackpot level that the current bet has reached.
//
//     {"type": "ProgressiveTierEffectsContainer", "BetAnimationNames": ["Small", "Large"]}
class ProgressiveTierEffectsContainer final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveTierEffectsContainer>& type);
    void Created() override;

private:
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);

    Words BetAnimationNames;
    bool usingAnimationSendsEvent = false; // if true, BetAnimationNames contains an event for each bet
    Handle<Animator> animator;             // null: the Animator on this component's object
    EventsGroup _events;
};

} // namespace ZodaDerira2
