#pragma once
// Strategies that choose which objects are visible, depending on the kind of spin or on a named value.
//
//     "Looks": {"Type": "TaggedFSStateObjectStrategy",
//               "MetaData": {"NormalStateTags": ["Day"], "FreeSpinStateTags": ["Night", "Stars"]}}
//     "call Looks OnState FreeSpin"                      any other word shows the objects for normal spins
//
//     "Clock": {"Type": "ModelValueToObjectToggleStrategy", "MetaData": {"ModelDataName": "TimeLeft"},
//               "Tags": {"SceneObjects": ["Tens", "Ones"]}}
//     "wait Clock Init"                                  if TimeLeft is "7": shows "0" below Tens and "7" below Ones
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class TaggedFSStateObjectStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<TaggedFSStateObjectStrategy>& type);

private:
    void OnState(const Words& states);
    Words NormalStateTags, FreeSpinStateTags;
};

// Displays a string of numbers, separated by spaces. Each number uses two of the SceneObjects, one for the tens and one
// for the ones. These objects have a child for each digit.
class ModelValueToObjectToggleStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ModelValueToObjectToggleStrategy>& type);

private:
    Routine Init();
    std::vector<Handle<SceneObject>> SceneObjects;
    std::string ModelDataName;
};

} // namespace ZodaDerira2::Strategies
