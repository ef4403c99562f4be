#pragma once
// Celebrates a jackpot win: the amount counts up and is then paid. The object's animation must call StartCountup to
// start counting, and AnimationEnded to complete the celebration.
//
//     {"type": "ProgressiveWinCelebrationContainer", "progressiveCountUp": "Amount"}
//
//     celebration.Initialize(claim, 70000, assets);
//     while (!celebration.IsComplete()) co_await NextFrame();
#include "engine/ui/Label.h"
#include "slots/bonus/jackpots/ProgressiveDisplays.h"
#include "slots/model/CurrencyClaimer.h"

namespace ZodaDerira2 {

class ProgressiveWinCelebrationContainer final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveWinCelebrationContainer>& type);

    void Initialize(Ref<ShownClaim> claim, int64_t amount, const ProgressiveAssets& progressiveAssets);
    void StartCountup();
    void AnimationEnded() { _isComplete = true; }
    bool IsComplete() const noexcept { return _isComplete; }

private:
    Routine CountUpText();
    void Play(const std::string& sound) const;

    std::string rollupSoundEffect = "Prefabs/Dialogs/Meta/ProgressivePlatform/Audio/SFX_prog_jackpot_celebration";
    std::string announcementSoundEffect = "Prefabs/Dialogs/Meta/ProgressivePlatform/Audio/SFX_prog_win_announcement";
    Handle<Label> progressiveCountUp;
    float totalCountUpTime = 6;

    Ref<ShownClaim> _claim;
    int64_t _amount = 0;
    bool _isComplete = false;
};

} // namespace ZodaDerira2
