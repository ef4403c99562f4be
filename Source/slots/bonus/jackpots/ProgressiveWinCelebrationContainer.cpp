#include "slots/bonus/jackpots/ProgressiveWinCelebrationContainer.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/bonus/jackpots/ClassicProgressiveController.h"
#include "slots/scene/NumberTexts.h"

namespace ZodaDerira2 {

void ProgressiveWinCelebrationContainer::Describe(DescriptionOf<ProgressiveWinCelebrationContainer>& type) {
    using Self = ProgressiveWinCelebrationContainer;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, rollupSoundEffect, announcementSoundEffect, progressiveCountUp, totalCountUpTime)
    type.Method("StartCountup", &Self::StartCountup);
    type.Method("AnimationEnded", &Self::AnimationEnded);
}

void ProgressiveWinCelebrationContainer::Initialize(Ref<ShownClaim> claim, int64_t amount,
                                                    const ProgressiveAssets& assets) {
    _claim = std::move(claim);
    _amount = amount;
    if (!progressiveCountUp) return;
    progressiveCountUp->_text = "0";
    if (!assets.ProgressiveWinSoundPath.empty()) rollupSoundEffect = assets.ProgressiveWinSoundPath;
    if (!assets.ProgressiveAnnouncementSoundPath.empty())
        announcementSoundEffect = assets.ProgressiveAnnouncementSoundPath;
    Play(announcementSoundEffect);
}

void ProgressiveWinCelebrationContainer::Play(const std::string& sound) const {
    SlotGame::Of(*this).Service<ClassicProgressiveController>().PlaySound(sound);
}

void ProgressiveWinCelebrationContainer::StartCountup() {
    SlotGame::Of(*this).Events->DispatchEvent(CoreEvents::PROGRESSIVE_COLLECT_PRESSED);
    Play(rollupSoundEffect);
    StartRoutine(CountUpText());
}

Routine ProgressiveWinCelebrationContainer::CountUpText() {
    for (float passed = 0; passed <= totalCountUpTime;) {
        passed += GetWorld().FrameSeconds();
        const double share = totalCountUpTime > 0 ? std::min(1.0, double{passed} / totalCountUpTime) : 1;
        const int64_t shown = share < 1 ? static_cast<int64_t>(static_cast<double>(_amount) * share) : _amount;
        if (progressiveCountUp) progressiveCountUp->_text = FormatNumber(shown);
        co_await NextFrame();
    }
    if (_claim) _claim->Claim();
}

} // namespace ZodaDerira2
