#pragma once
// Lets a locked reel's symbol fly to the same reel of each later playfield in which that reel is locked, too.
//
//     "Reels": {"Type": "MultiSlotsReelSetStrategy", "Strategies": {"ReelsLockedStrategies": "Transfer", …}},
//     "Transfer": {"Type": "ReelsLockedAnimationStrategy", "Tags": {"DynamicReelOverlayParent": "Sky"},
//                  "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields", "ReelLockOverlayList": "Covers"},
//                  "MetaData": {"BundleName": "fruit", "StaticReelEffectPaths": ["Prefabs/Cover"],
//                               "DynamicReelEffectPaths": ["Prefabs/Flying"], "EffectIndexToReelSetAudioCue": ["a,b,c"]}}
//
// The reply's "ColumnLocks" have the symbol of each locked reel, and nothing for the others. A locked reel gets a cover
// when it stops. The reels to which its symbol flies get theirs one after the other. In the last playfield, a reel only
// gets a cover if a symbol flies to it. The covers disappear when the spin ends.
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
        size_t effectIndex; // in the lists of templates and sounds
    };

    std::optional<int32_t> RegisterFlight(int32_t reel); // returns the symbol that flies from the reel, if any
    bool TakesPart(int32_t reel) const;
    size_t EffectIndexOf(const SlotReelStrategy& reel) const;
    Routine Fly(Flight flight);
    Routine MakeOverlay(std::string path, Handle<SceneObject> parent, Ref<Picture> picture, Ref<SceneObject>& made);
    Routine Cover(int32_t reel, const Flight& flight);
    Vec3 TargetOn(int32_t reel) const;
    void PlayCue(const Flight& flight, int32_t reel) const;
    void DestroyOverlays();

    Handle<SceneObjectListStrategy> ReelLockOverlayList; // for each reel, the parent of its cover
    Handle<SceneObject> DynamicReelOverlayParent;
    std::string BundleName;
    Words StaticReelEffectPaths, DynamicReelEffectPaths; // for the covers, and for the flying symbols
    std::string DynamicSpriteNameExtention = "WILD";     // objects with this in their name show the symbol's picture
    Words StackedSymbolNameToIndex;     // parts of symbol names: the index of the first match is the effect's, else 0
    Words EffectIndexToReelSetAudioCue; // for each effect, the sounds of the playfields, separated by commas
    std::vector<int32_t> ReelYPos;      // for each reel, the height in the world; by default that of its third row
    float TweenObjectZDepth = 500;
    float TweenObjectDuration = 0.2f, InitialTweenDelay = 0.4f; // in seconds
    float StaticOverlayDisplayDelay = 0.2f, BeginTweenDelay = 0.1f;

    Reels _reels;
    Dictionary<int32_t, std::vector<int32_t>> _receivers; // where symbols fly in this spin, by the reel they leave
    std::vector<Handle<SceneObject>> _overlays;
};

} // namespace ZodaDerira2::Strategies
