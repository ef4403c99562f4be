#pragma once
// Lets sequences show, fade, move and animate a list of objects: lamps, labels, the art of a feature.
//
//     "Lamps": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": ["Lamp0", "Lamp1", "Lamp2"]}}
//
//     "wait Lamps SetActive true 1 2 Glow"                 the child Glow of the second and the third one
//     "wait Lamps Fade 0.3 1 0", "wait Lamps TweenLocalScale 0.5 0 1.2 BackOut"
//     "call Lamps Flash true 0 0.2 0.2 3"                  whether it starts lit; seconds of delay, on, off; how often
//     "wait Lamps PlayAnimation Shine"
//
// Most methods also take the indexes of the first and the last object. By default they apply to all objects, and
// indexes are limited to the list. Only "true" in lower case counts as true. C++ code uses the list directly.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class SceneObjectListStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SceneObjectListStrategy>& type);

    std::vector<Handle<SceneObject>> SceneObjects; // some may be gone
    int32_t StartingIndex = 0, EndingIndex = 0;    // as in the last call

    Routine SetActive(Words words);
    Routine SetLocalScale(Words words);
    Routine TweenLocalScale(Words words);

private:
    Routine SetAlpha(Words words);
    Routine Fade(Words words);
    Routine SetLocalPosition(Words words);
    Routine TweenLocalPosition(Words words);
    Routine TweenFromLocalPosition(Words words);
    Routine Flash(Words words);
    void StopFlash() { StopRoutine(_flashing); }
    Routine PlayAnimation(Words words);
    void PlayAnimationAtIndex(const Words& words);

    int32_t Last() const { return static_cast<int32_t>(SceneObjects.size()) - 1; }
    std::vector<SceneObject*> Between(int32_t from, int32_t to) const;
    std::vector<SceneObject*> Range(const Words& words, size_t at); // the words from `at` on are two indexes
    Routine DoFlash(bool startOn, float delay, float on, float off, uint32_t count, int32_t from, int32_t to);

    RoutineId _flashing;
};

} // namespace ZodaDerira2::Strategies
