#pragma once
// Makes a landed symbol appear to expand over its entire reel, after the reel with the highest index has stopped.
//
//     "Reels": {"Type": "MultiSlotsReelSetStrategy", "Strategies": {"ReelsLockedStrategies": "Expand", …}},
//     "Expand": {"Type": "ExpandSymbolInReelStrategy", "MetaData": {"ExpandSymbolName": "WILD"},
//                "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields",
//                               "InitialExpandSymbolInReelSubStrategies": "Big"}},
//     "Big": {"Type": "ExpandSymbolInReelObjectToggleSubStrategy", "MetaData": {"ValidTriggeringPlayFields": [0, 1]},
//             "Strategies": {"ExpandSceneObjectController": "BigWilds"}}       one object per reel
#include "slots/reels/playfields/MultiSlotsReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

// Base class of the sub-strategies that show the expanding symbol.
class AExpandSymbolInReelSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AExpandSymbolInReelSubStrategy>& type);

    Routine Init() { co_await NextFrame(); } // does nothing, but sequences may call it, like OnStopSpin()
    virtual Routine OnStartSpin() { co_await NextFrame(); }
    Routine OnStopSpin() { co_await NextFrame(); }
    Routine OnFinalReelStop(int32_t playfield, int32_t reelIndex, int32_t symbolPosition);

protected:
    virtual Routine PlayReelExpand(int32_t reelIndex, int32_t symbolPosition) = 0;

    std::vector<Handle<SlotReelStrategy>> SlotReelStrategies;
    std::vector<int32_t> ValidTriggeringPlayFields; // if empty, nothing is ever shown
};

class ExpandSymbolInReelStrategy final : public AMultiSlotsReelsLockedStrategy {
public:
    static void Describe(DescriptionOf<ExpandSymbolInReelStrategy>& type);

    Routine Init(Reels) override { co_await NextFrame(); }
    Routine OnStartSpin() override;
    Routine OnStopSpin() override { co_await NextFrame(); }
    Routine OnReelStop(Handle<SlotReelStrategy> reel) override;

private:
    using SubStrategies = std::vector<Handle<AExpandSymbolInReelSubStrategy>>;
    struct Landed {
        int32_t reel, row;
    };

    std::string ExpandSymbolName; // part of the symbol's name
    SubStrategies InitialExpandSymbolInReelSubStrategies;
    SubStrategies ResolveExpandSymbolInReelSubStrategies; // only called when a spin starts
    std::vector<Landed> _landed;                          // this spin's symbols, in the order in which they landed
};

// Plays two animations in the art of the landed symbol. The child at index ExpandSymbolIndex contains an object that
// moves to the middle of the reel, and that object contains another one that grows.
class ExpandSymbolInReelAnimationSubStrategy final : public AExpandSymbolInReelSubStrategy {
public:
    static void Describe(DescriptionOf<ExpandSymbolInReelAnimationSubStrategy>& type);

protected:
    Routine PlayReelExpand(int32_t reelIndex, int32_t symbolPosition) override;

private:
    int32_t ExpandSymbolIndex = 0;
    std::string ExpandAniamtionName = "ExpandAnim", OffsetAnimationPrefix = "OffsetAnim_"; // followed by the row + 1
    std::string ExpandAnimationAudio;
};

// Shows an existing object until the next spin.
class ExpandSymbolInReelObjectToggleSubStrategy final : public AExpandSymbolInReelSubStrategy {
public:
    static void Describe(DescriptionOf<ExpandSymbolInReelObjectToggleSubStrategy>& type);
    void Created() override {
        On(CoreEvents::UNLOAD_VIEW_ASSETS, &ExpandSymbolInReelObjectToggleSubStrategy::Handle_UNLOAD_VIEW_ASSETS);
    }
    Routine OnStartSpin() override;

protected:
    Routine PlayReelExpand(int32_t reelIndex, int32_t symbolPosition) override;

private:
    void Handle_UNLOAD_VIEW_ASSETS();
    Routine SetShown(int32_t reelIndex, bool isShown);

    Handle<SceneObjectListStrategy> ExpandSceneObjectController; // one object per reel
    std::vector<int32_t> _shownReels;
};

} // namespace ZodaDerira2::Strategies
