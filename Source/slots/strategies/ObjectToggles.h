#pragma once
// Strategies that show one of several objects, depending on the kind of spin or on a value.
//
//     "Looks": {"Type": "TaggedFSStateObjectStrategy",
//               "MetaData": {"NormalStateTags": ["Day"], "FreeSpinStateTags": ["Night", "Stars"]}}
//     "call Looks OnState FreeSpin"                      any other word shows the objects for normal spins
//
//     "Clock": {"Type": "ModelValueToObjectToggleStrategy", "MetaData": {"ModelDataName": "TimeLeft"},
//               "Tags": {"SceneObjects": ["Tens", "Ones"]}}
//     "wait Clock Init"                                  if TimeLeft is "7": the children "0" of Tens and "7" of Ones
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class TaggedFSStateObjectStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<TaggedFSStateObjectStrategy>& type);

private:
    void OnState(const Words& states);
    Words NormalStateTags, FreeSpinStateTags;
};

// The value is a string of numbers, separated by spaces. Each number has two objects, for its tens and its ones.
class ModelValueToObjectToggleStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ModelValueToObjectToggleStrategy>& type);

private:
    Routine Init();
    std::vector<Handle<SceneObject>> SceneObjects;
    std::string ModelDataName;
};

} // namespace ZodaDerira2::Strategies
