#pragma once
// Lets a symbol fly from a reel of one playfield to the same reel of the others, if the reply has locked it there.
//
//     "Reels": {"Type": "MultiSlotsReelSetStrategy", "Strategies": {"ReelsLockedStrategies": "Transfer", …}},
//     "Transfer": {"Type": "ReelsLockedAnimationStrategy", "Tags": {"DynamicReelOverlayParent": "Sky"},
//                  "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields", "ReelLockOverlayList": "Covers"},
//                  "MetaData": {"BundleName": "fruit", "StaticReelEffectPaths": ["Prefabs/Cover"],
//                               "DynamicReelEffectPaths": ["Prefabs/Flying"], "EffectIndexToReelSetAudioCue": ["a,b,c"]}}
//
// The reply's "ColumnLocks" have the symbol of each locked reel, and nothing for the others. When the first locked reel
// of a column stops, it gets a cover, unless it is in the last playfield. The locked reels of that column in later
// playfields follow, one after the other. The covers disappear when the spin ends.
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
        size_t look; // the index in the lists of templates and sounds
    };

    std::optional<int32_t> RegisterFlight(int32_t reel); // the symbol that flies, if one does
    bool TakesPart(int32_t reel) const;
    size_t LookFor(const SlotReelStrategy& reel) const;
    Routine Fly(Flight flight);
    Routine MakeOverlay(std::string path, Handle<SceneObject> parent, Ref<Picture> picture, Ref<SceneObject>& made);
    Routine Cover(int32_t reel, const Flight& flight);
    Vec3 TargetOn(int32_t reel) const;
    void PlayCue(const Flight& flight, int32_t reel) const;
    void DestroyOverlays();

    Handle<SceneObjectListStrategy> ReelLockOverlayList; // an object for each reel, where its cover is
    Handle<SceneObject> DynamicReelOverlayParent;
    std::string BundleName;
    Words StaticReelEffectPaths, DynamicReelEffectPaths; // for the covers, and for what flies
    std::string DynamicSpriteNameExtention = "WILD";     // objects with this in their name show the symbol's picture
    Words StackedSymbolNameToIndex;     // parts of names; the index of the one that matches chooses the look, else 0
    Words EffectIndexToReelSetAudioCue; // for each look the sounds of the playfields, with commas
    std::vector<int32_t> ReelYPos;      // heights in the world; else that of the third row
    float TweenObjectZDepth = 500;
    float TweenObjectDuration = 0.2f, InitialTweenDelay = 0.4f; // in seconds
    float StaticOverlayDisplayDelay = 0.2f, BeginTweenDelay = 0.1f;

    Reels _reels;
    Dictionary<int32_t, std::vector<int32_t>> _receivers; // for each reel from which a symbol has flown in this spin
    std::vector<Handle<SceneObject>> _overlays;
};

} // namespace ZodaDerira2::Strategies
