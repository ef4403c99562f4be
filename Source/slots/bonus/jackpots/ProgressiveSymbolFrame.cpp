#include "slots/bonus/jackpots/ProgressiveSymbolFrame.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/sound/SoundManager.h"

namespace ZodaDerira2 {

void ProgressiveSymbolFrame::Describe(DescriptionOf<ProgressiveSymbolFrame>& type) {
    using Self = ProgressiveSymbolFrame;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, animator, frameSprite, internalFrame, topArtAnchor, bottomArtAnchor, artAnchorYOffset)
    type.Method("ShowWinCelebration", &Self::ShowWinCelebration); // called by clips and scripts
    type.Method("EndWinCelebration", &Self::EndWinCelebration);
}

void ProgressiveSymbolFrame::Initialize(int32_t symbolSize, Vec3 symbolScale) {
    _events = EventsGroup(SlotGame::Of(*this).Events);
    _events.RegisterEvent("Progressive_Win_Celebration_Complete",
                          HandlerOf(this, &ProgressiveSymbolFrame::EndWinCelebration));
    if (symbolSize != 0) FitToSymbols(symbolSize);
    if (internalFrame && symbolScale != Vec3{1, 1, 1}) internalFrame->Place.scale = {symbolScale.x, symbolScale.y};
}

// The template's picture fits symbols of size 50. The art at its ends fits symbols of size 50 + `artAnchorYOffset`.
void ProgressiveSymbolFrame::FitToSymbols(int32_t symbolSize) const {
    const float extraHeight = static_cast<float>(symbolSize) - 50;
    if (frameSprite) {
        const Ref<Picture> picture = frameSprite->GetPicture();
        const Border border = picture ? picture->Border() : Border();
        frameSprite->Owner().Place.size.y += extraHeight - border.right - border.top;
    }
    if (topArtAnchor) topArtAnchor->Place.position.y += extraHeight - artAnchorYOffset;
    if (bottomArtAnchor) bottomArtAnchor->Place.position.y -= extraHeight - artAnchorYOffset;
}

void ProgressiveSymbolFrame::ShowReelLandEffect() const {
    SlotGame::Of(*this).Service<SoundManager>().PlaySoundEffect("_tolvanex/_common/progressive",
                                                                "Audio/SFX_prog_index_0", {.Volume = 0.5f});
    Trigger("FrameLand");
}

void ProgressiveSymbolFrame::ShowWinCelebration() {
    Trigger("FrameCelebrate");
    _isCelebrating = true;
}

void ProgressiveSymbolFrame::EndWinCelebration() {
    if (std::exchange(_isCelebrating, false)) Trigger("FrameReturn");
}

} // namespace ZodaDerira2
