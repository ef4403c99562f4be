#pragma once
// Models for a bet: the rewards that it multiplies, and the payouts of its bingos.
#include "game/MetaSimulation.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

struct BetBarReward {
    std::string Icon, FriendlyName, FriendlyDescription;
    float Multiplier = 0;
    bool IsBoosted = false; // whether a live event changes the multiplier
};

class BetBarRewardModel final : public NamedModelCollection {
public:
    explicit BetBarRewardModel(const BetBarReward& reward = {});
    static void Describe(DescriptionOf<BetBarRewardModel>& type);

    Own<SpriteModel> Icon;
    Own<FloatModel> Multiplier;
    Own<StringModel> FriendlyName, FriendlyDescription;
    Own<BoolModel> Highlight;
};

class BetLevelInfo final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<BetLevelInfo>& type);
    void Set(const Ref<ProtoZidorBetLevel>& betLevel, const Ref<Sim::Proto::ProtoZidorRoom>& room,
             const Ref<MetaSimulation>& player);
    void SetRewards(const Ref<ProtoZidorBetLevel>& betLevel, const Ref<Sim::Proto::ProtoZidorRoom>& room,
                    const Ref<MetaSimulation>& player); // updates only what live events can change

    Own<IntModel> BetLevel;        // price of one card
    Own<ArrayModel> BetBarRewards; // BetBarRewardModels; the first is for XP
    Own<DictionaryModel<IntModel>> BetPayouts;
    Own<TemplateModel> SpecialBetBarModifierTemplate; // defined by the room's live event
    Own<BetBarRewardModel> SpecialBetBarModifier;

private:
    void SetSpecialModifier(const Ref<Sim::Proto::ProtoZidorRoom>& room, const Ref<MetaSimulation>& player);
};

} // namespace Brackwen::Client
