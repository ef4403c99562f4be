#pragma once
// One reward that a loot table may give.
//
//     {"loot_type": "resource", "resource": "resources.gold", "min_amount": 5, "max_amount": "5 + Level", "weight": 3}
//
//     Ref<LootTable<IQuestLootContext>> _rewards;                            // ProtoRandomTable.h rolls and previews it
//     for (const auto& entry : _rewards->Roll(factory, context))
//         if (entry->LootType == LootType::Resource) … entry->LootKey.Cast<ProtoResource>() …
//
// ProtoLootTableEntry.cpp lists the kinds and what each of them reads.
#include "game/loot/LootType.h"
#include "game/loot/ProtoRandomTable.h"

namespace Brackwen::Sim::Proto {

struct LootTableEntryKind;

class ProtoLootTableEntry final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoLootTableEntry>& type);

    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    bool Hide = false; // the player gets it without being shown it
    std::string CelebrationTemplateId;
    int32_t Weight = 0; // as previews show it
    Sim::LootType LootType = Sim::LootType::None;
    ProtoRef<ProtoIdentifiable> LootKey; // what the player gets; experience leads nowhere
    Ref<Express::AnyCompiledExpression<int32_t>> MinAmount, MaxAmount;

private:
    const LootTableEntryKind* Kind() const; // null for what nobody can get
};

template<class TContext> using LootTable = ProtoRandomTable<TContext, ProtoLootTableEntry>;

} // namespace Brackwen::Sim::Proto
