#pragma once
// Outlines the reels on which the current bet can win a jackpot, in the colour of the jackpot's level.
//
//     "Outline": {"Type": "ProgressiveReelEffectStrategy", "Strategies": {"ReelSet": "Reels"},
//                 "MetaData": {"EffectBundleName": "fruit", "EffectPathName": "Prefabs/Line", "SymbolHoriz": 130,
//                              "SymbolVert": 142, "LeftOffset": [0, 4]}}             one for each level
//     "call Outline Init", "wait Outline HideEffect"
//
// The jackpot panel specifies the reels (PROGRESSIVE_TIER_CHANGED). The template is a line of width 1 with a
// MultiObjectColorControl. The template's Animators have the state "On". The outline of each level is built only once.
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class ProgressiveReelEffectStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ProgressiveReelEffectStrategy>& type);
    void Init() { On(CoreEvents::PROGRESSIVE_TIER_CHANGED, &ProgressiveReelEffectStrategy::OnProgressiveTierChanged); }
    void showEffectExternal(int32_t level, int32_t reels, Color color, bool isShown) { // for scripts
        ShowLevel(level, reels, color, isShown);
    }

private:
    struct Outline {
        int32_t level = 0;
        Handle<SceneObject> root;
    };
    void OnProgressiveTierChanged(const Value& data);
    void ShowLevel(int32_t level, int32_t reels, Color color, bool isShown); // hides the outlines of all other levels
    Routine ShowEffect() { return ShowAll(true); }
    Routine HideEffect() { return ShowAll(false); }
    Routine ShowAll(bool isShown);

    Routine BuildOutline(int32_t level, int32_t reels, Color color, bool isShown);
    void DrawReels(SceneObject& root, int32_t reels, int32_t level) const;
    void DrawGaps(SceneObject& root, const std::vector<Vec3>& edge) const;
    void DrawLine(SceneObject& root, Vec3 middle, float length, bool isUpright = false) const;

    Handle<ReelSetStrategy> ReelSet;
    std::string EffectBundleName = "_tolvanex/_common/zodaderira2",
                EffectPathName = "Prefabs/Effects/ReelHighlight/MultiProgressiveReelsHighlightLine";
    float EffectZOffset = 0;
    float SymbolVert = 250, SymbolHoriz = 300;                        // the size of a symbol on the reels
    std::vector<float> LeftOffset, RightOffset, TopOffset, BotOffset; // offsets of the outline's sides, for each level

    Ref<SceneObject> _lineTemplate;
    std::vector<Outline> _outlines;
    int32_t _level = 0; // the most recently requested level
};

} // namespace ZodaDerira2::Strategies
