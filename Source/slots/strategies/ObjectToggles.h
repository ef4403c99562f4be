#pragma once
// Show and hide objects by what the machine knows.
//
//     "Looks": {"Type": "TaggedFSStateObjectStrategy",
//               "MetaData": {"NormalStateTags": ["Day"], "FreeSpinStateTags": ["Night", "Stars"]}}
//     "call Looks OnState FreeSpin"                      or any other word: outside free spins
//
//     "Clock": {"Type": "ModelValueToObjectToggleStrategy", "MetaData": {"ModelDataName": "TimeLeft"},
//               "Tags": {"SceneObjects": ["Tens", "Ones"]}}
//     "wait Clock Init"                                  "7" under TimeLeft shows the child 0 of Tens, and 7 of Ones
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class TaggedFSStateObjectStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<TaggedFSStateObjectStrategy>& type);

private:
    void OnState(const Words& states);
    Words NormalStateTags, FreeSpinStateTags;
};

// The value is a string of one or more numbers, separated by spaces. Each number has two objects.
class ModelValueToObjectToggleStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ModelValueToObjectToggleStrategy>& type);

private:
    Routine Init();
    std::vector<Handle<SceneObject>> SceneObjects;
    std::string ModelDataName;
};

} // namespace ZodaDerira2::Strategies
