#pragma once
// Sub-strategies of a ReelOverlayStrategy that show existing objects on the reels that a reply has locked.
//
//     "Locks": {"Type": "ReelOverlayStrategy", "Strategies": {"ReelOverlaySubStrategies": ["Covers"]}},
//     "Covers": {"Type": "ReelOverlayAssetToggleSubStrategy", "MetaData": {"SoundEventNameList": ["Lock", "Lock", "Lock"]},
//                "Strategies": {"OverlayAssets": "CoverObjects"}}    a SceneObjectListStrategy with one object per reel
#include "slots/animation/AnimationControllerStrategy.h"
#include "slots/reels/ReelOverlayStrategy.h"
#include "slots/strategies/SceneObjectListStrategy.h"

namespace ZodaDerira2::Strategies {

class ReelOverlayAssetToggleSubStrategy final : public AReelOverlaySubStrategy {
public:
    static void Describe(DescriptionOf<ReelOverlayAssetToggleSubStrategy>& type);
    void Created() override {
        On(CoreEvents::UNLOAD_VIEW_ASSETS, &ReelOverlayAssetToggleSubStrategy::Handle_UNLOAD_VIEW_ASSETS);
    }
    Routine Init(Locks locks) override;
    Routine Run(Locks locks) override;
    Routine Resolve(Locks locks) override { return Run(std::move(locks)); }
    Routine Hide() override;
    Routine Clear() override;

private:
    int32_t AssetIndexFor(int32_t reel, const ReelColumnLockModelStrategy& locks) const;
    void SetShown(int32_t asset, bool isShown);
    void HideAll();
    void Handle_UNLOAD_VIEW_ASSETS();
    void PlayCue(int32_t asset);

    // Determines which object belongs to a reel: with "ReelMultiplier", the one at the index given by the reel's first
    // multiplier, otherwise the one at the reel's own index.
    std::string AssetEvaluationType = "ReelOverlay";
    Words SoundEventNameList;          // one sound per object
    bool RepeatAudioOnSlamStop = true; // if false, only one sound is played until Hide() is called
    Handle<SceneObjectListStrategy> OverlayAssets;
    // A list of objects for each index. If it isn't empty, it is used instead of OverlayAssets.
    std::vector<Handle<SceneObjectListStrategy>> OverlayAssetsList;
    bool _isSilent = false;
};

// Plays animations on the objects of the reels, one reel after another. The animation controller must have one object
// per reel.
class ReelOverlayAssetAnimationSubStrategy final : public AReelOverlaySubStrategy {
public:
    static void Describe(DescriptionOf<ReelOverlayAssetAnimationSubStrategy>& type);
    void Created() override {
        On(CoreEvents::UNLOAD_VIEW_ASSETS, &ReelOverlayAssetAnimationSubStrategy::Handle_UNLOAD_VIEW_ASSETS);
    }
    Routine Init(Locks locks) override { return Run(std::move(locks)); }
    Routine Run(Locks locks) override;
    Routine Resolve(Locks locks) override { return PlayAnimation(ResolveAnimationName, std::move(locks)); }
    Routine Hide() override;
    Routine Clear() override;

private:
    Routine PlayAnimation(std::string name, Locks locks);
    void Handle_UNLOAD_VIEW_ASSETS();

    Handle<Strategies::AnimationControllerStrategy> AnimationControllerStrategy;
    std::string ShowAnimationName, ResolveAnimationName, HideAnimationName;
    bool _isShown = false;
};

} // namespace ZodaDerira2::Strategies
