#pragma once
// One reward that a loot table may give.
//
//     {"loot_type": "resource", "resource": "resources.gold", "min_amount": 5, "max_amount": "5 + Level", "weight": 3}
//     {"loot_type": "GlobalPowerup", "proto": "global_powerups.auto_daub", "time": "1h 30m"}
//
//     QZ_KEY(Rewards, "rewards").Validated();                  // Ref<LootTable<IQuestLootContext>>
//     Reward(sim, *quest->Rewards, context);                // Reward.h rolls and grants it, LootPreview.h shows it
//
// LootKinds.cpp lists the types and what each of them reads.
#include "game/loot/LootType.h"
#include "game/loot/ProtoRandomTable.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Proto {

class ProtoLootTableEntry final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoLootTableEntry>& type);

    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    bool Hide = false; // the player gets it without being shown it
    std::string CelebrationTemplateId;
    int32_t Weight = 0; // for the odds that previews show
    Sim::LootType LootType = Sim::LootType::None;
    ProtoRef<ProtoIdentifiable> LootKey;                               // what the player gets; null for experience
    Ref<Express::AnyCompiledExpression<int32_t>> MinAmount, MaxAmount; // 1 if null
    TimeSpan Time;                                                     // for global powerups
};

template<class TContext> using LootTable = ProtoRandomTable<TContext, ProtoLootTableEntry>;

} // namespace Brackwen::Sim::Proto
