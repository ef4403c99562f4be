#pragma once
// A possible reward in a loot table.
//
//     {"loot_type": "resource", "resource": "resources.gold", "min_amount": 5, "max_amount": "5 + Level", "weight": 3}
//     {"loot_type": "GlobalPowerup", "proto": "global_powerups.auto_daub", "time": "1h 30m"}
//
//     QZ_KEY(Rewards, "rewards").Validated();                  // Ref<LootTable<IQuestLootContext>>
//     Reward(sim, *quest->Rewards, context);                   // grants the loot (Reward.h); LootPreview.h previews it
//
// LootKinds.cpp lists the loot types and the JSON keys that each of them reads.
#include "game/loot/LootType.h"
#include "game/loot/ProtoRandomTable.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Proto {

class ProtoLootTableEntry final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoLootTableEntry>& type);

    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    bool Hide = false; // whether the reward is hidden from the player
    std::string CelebrationTemplateId;
    int32_t Weight = 0; // used by previews to show the odds
    Sim::LootType LootType = Sim::LootType::None;
    ProtoRef<ProtoIdentifiable> LootKey;                               // the reward's content; null for experience
    Ref<Express::AnyCompiledExpression<int32_t>> MinAmount, MaxAmount; // 1 if null
    TimeSpan Time;                                                     // the duration of global powerups
};

template<class TContext> using LootTable = ProtoRandomTable<TContext, ProtoLootTableEntry>;

} // namespace Brackwen::Sim::Proto
