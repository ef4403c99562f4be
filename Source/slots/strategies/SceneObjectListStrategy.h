#pragma once
// Lets sequences show, fade, move and animate a list of objects, such as lamps or labels.
//
//     "Lamps": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": ["Lamp0", "Lamp1", "Lamp2"]}}
//
//     "wait Lamps SetActive true 1 2 Glow"                 shows the child Glow of the second and third lamps
//     "wait Lamps Fade 0.3 1 0", "wait Lamps TweenLocalScale 0.5 0 1.2 BackOut"
//     "call Lamps Flash true 0 0.2 0.2 3"                  starts lit; seconds of delay, on and off; number of flashes
//     "wait Lamps PlayAnimation Shine"
//
// Most methods also take the indexes of the first and the last object to change. By default, they change all objects.
// Indexes are clamped to the list. Only "true" in lower case counts as true, except in Flash. C++ code can use the
// list, too.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class SceneObjectListStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SceneObjectListStrategy>& type);

    std::vector<Handle<SceneObject>> SceneObjects; // contains null for objects that have been destroyed
    int32_t StartingIndex = 0, EndingIndex = 0;    // the index range of the last call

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

    int32_t LastIndex() const { return static_cast<int32_t>(SceneObjects.size()) - 1; }
    std::vector<SceneObject*> ObjectsBetween(int32_t from, int32_t to) const;
    // Returns the objects from index `words[at]` through index `words[at + 1]`, and stores this range.
    std::vector<SceneObject*> SelectObjects(const Words& words, size_t at);
    Routine WaitFor(float seconds, std::vector<RoutineId> changes); // waits for all changes, at least `seconds`
    Routine DoFlash(bool startOn, float delay, float on, float off, uint32_t count, int32_t from, int32_t to);

    RoutineId _flashing;
};

} // namespace ZodaDerira2::Strategies
