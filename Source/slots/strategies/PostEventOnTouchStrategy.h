#pragma once
// Sends an event the next time the player touches the screen, at any position. Must be enabled again for each event.
//
//     "Skip": {"Type": "PostEventOnTouchStrategy", "MetaData": {"PostEvent": "SkipIntro"}}
//     "call Skip Enable true", "wait Skip SetPostEvent SkipPick", "wait Skip Reset"       restores "SkipIntro"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class PostEventOnTouchStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<PostEventOnTouchStrategy>& type);
    void FinalizeStrategy() override { _originalPostEvent = PostEvent; }
    void Update() override;

private:
    Routine Enable(Words words);
    Routine SetPostEvent(Words words);
    Routine Reset();

    std::string PostEvent, _originalPostEvent;
    bool _isEnabled = false;
    bool _isTouched = false; // whether the screen was touched in the last frame
};

} // namespace ZodaDerira2::Strategies
