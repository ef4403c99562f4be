#pragma once
// A frame that marks a jackpot symbol. ProgressiveOverlay creates a hidden frame for each symbol and decides when to
// show it.
//
//     {"type": "ProgressiveSymbolFrame", "animator": "Frame", "frameSprite": "Frame:Image",
//      "topArtAnchor": "Top", "bottomArtAnchor": "Bottom"}
//
//     frame.Initialize(230, {1, 1, 1});           // height and scale of the machine's symbols
//
// Its animator has the triggers "FrameLand", "FrameCelebrate" and "FrameReturn".
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "slots/events/EventSystem.h"

namespace ZodaDerira2 {

class ProgressiveSymbolFrame final : public Component {
public:
    static void Describe(DescriptionOf<ProgressiveSymbolFrame>& type);

    void Initialize(int32_t symbolSize, Vec3 symbolScale);
    void ShowReelLandEffect() const;
    void ShowWinCelebration(); // ends on the event "Progressive_Win_Celebration_Complete"
    void EndWinCelebration();

private:
    void FitToSymbols(int32_t symbolSize) const;
    void Trigger(const char* name) const {
        if (animator) animator->SetTrigger(name);
    }

    Handle<Animator> animator;
    Handle<Image> frameSprite;
    Handle<SceneObject> internalFrame, topArtAnchor, bottomArtAnchor;
    float artAnchorYOffset = 184;

    bool _isCelebrating = false;
    EventsGroup _events;
};

} // namespace ZodaDerira2
