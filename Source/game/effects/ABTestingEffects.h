#pragma once
// Effects for live events that run an A/B test. When the event starts, the player is assigned to one of the groups;
// when it ends, the player returns to the default group.
//
//     {"test_id": "new_lobby", "ab": [{"groupName": "bright", "weight": 1}, {"groupName": "dark", "weight": 3}]}
#include "game/effects/ProtoScheduledEventEffect.h"
#include "game/player/ABMetaData.h"

namespace Brackwen::Sim::Proto {

class ActivateABTestingEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<ActivateABTestingEffect>& type);

    Task<> Execute(IContext& context) override;

    std::vector<Ref<DCC::Shared::ABGroupProto>> ABGroups;

private:
    std::string _testID;
};

class DeactivateABTestingEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<DeactivateABTestingEffect>& type);

    Task<> Execute(IContext& context) override;
};

} // namespace Brackwen::Sim::Proto
