#pragma once
// Makes the symbol of a locked reel fly to the same reel in each later playfield where that reel is also locked.
//
//     "Reels": {"Type": "MultiSlotsReelSetStrategy", "Strategies": {"ReelsLockedStrategies": "Transfer", …}},
//     "Transfer": {"Type": "ReelsLockedAnimationStrategy", "Tags": {"DynamicReelOverlayParent": "Sky"},
//                  "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields", "ReelLockOverlayList": "Covers"},
//                  "MetaData": {"BundleName": "fruit", "StaticReelEffectPaths": ["Prefabs/Cover"],
//                               "DynamicReelEffectPaths": ["Prefabs/Flying"], "EffectIndexToReelSetAudioCue": ["a,b,c"]}}
//
// The reply's "ColumnLocks" contain the symbol of each locked reel, and an empty list for the other reels. A locked
// reel is covered when it stops. The reels to which its symbol flies are then covered one after another. In the last
// playfield, a reel is only covered if a symbol flies to it. The covers disappear when the spin ends.
#include "engine/assets/Picture.h"
#include "slots/reels/playfields/MultiSlotsReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class ReelsLockedAnimationStrategy final : public AMultiSlotsReelsLockedStrategy {
public:
    static void Describe(DescriptionOf<ReelsLockedAnimationStrategy>& type);

    Routine Init(Reels reels) override;
    Routine OnStartSpin() override;
    Routine OnStopSpin() override;
    Routine OnReelStop(Handle<SlotReelStrategy> reel) override;

private:
    struct Flight {
        int32_t reel;
        std::vector<int32_t> receivers;
        Ref<Picture> picture;
        size_t effectIndex; // index into the lists of templates and sounds
    };

    std::optional<int32_t> RegisterFlight(int32_t reel); // returns the symbol that flies from the reel, if any
    bool IsPartOfFlight(int32_t reel) const;
    size_t EffectIndexOf(const SlotReelStrategy& reel) const;
    Routine Fly(Flight flight);
    Routine MakeOverlay(std::string path, Handle<SceneObject> parent, Ref<Picture> picture, Ref<SceneObject>& made);
    Routine CoverReel(int32_t reel, const Flight& flight);
    Vec3 TargetOn(int32_t reel) const;
    void PlayCue(const Flight& flight, int32_t reel) const;
    void DestroyOverlays();

    Handle<SceneObjectListStrategy> ReelLockOverlayList; // for each reel, the parent of its cover
    Handle<SceneObject> DynamicReelOverlayParent;
    std::string BundleName;
    Words StaticReelEffectPaths, DynamicReelEffectPaths; // templates of the covers and of the flying symbols
    std::string DynamicSpriteNameExtention = "WILD";     // objects whose name contains this show the symbol's picture
    Words StackedSymbolNameToIndex;     // parts of symbol names; the index of the first match (or 0) selects the effect
    Words EffectIndexToReelSetAudioCue; // for each effect, the comma-separated sounds of the playfields
    std::vector<int32_t> ReelYPos;      // world height of the target on each reel; by default, that of its third row
    float TweenObjectZDepth = 500;
    float TweenObjectDuration = 0.2f, InitialTweenDelay = 0.4f; // in seconds
    float StaticOverlayDisplayDelay = 0.2f, BeginTweenDelay = 0.1f;

    Reels _reels;
    Dictionary<int32_t, std::vector<int32_t>> _receivers; // target reels of this spin's flights, by source reel
    std::vector<Handle<SceneObject>> _overlays;
};

} // namespace ZodaDerira2::Strategies
