#pragma once
// The effects of a live event that is an A/B test: its start puts each player into one of the groups, and its end takes
// the player out again.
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
