#pragma once
// A prize draw, and the requirements for seeing it and for taking part in it.
//
//     "gacha": {"daily": {"name": "^Daily draw^", "costs": [{"spendable": "Sim.Resources.Chips", "amount": 100}],
//                         "pull_requirements": {"exp": "Sim.Player.Level >= 3"}, "table": {…}}}
#include "core/localization/LocalizedString.h"
#include "game/ProtoRequirement.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/ProtoCosts.h"

namespace Brackwen::Sim::Proto {

class ProtoGacha final : public ProtoObject {
public:
    using Context = ISimContext<MetaSimulation>;

    static void Describe(DescriptionOf<ProtoGacha>& type);

    Ref<LocalizedString> Name, Description;
    std::string BackgroundColorHex, BackgroundImage, FeaturedImage;
    Ref<ProtoRequirement<Context>> VisibilityRequirements, PullRequirements; // may be null
    Ref<ProtoCosts<Context>> Costs;                                          // the price of one pull
    Ref<LootTable<ILootTableContext>> Table;
    bool HasTimer = false;
};

// A loot table that several prize draws can share.
class ProtoGachaTable final : public LootTable<IRandomContext> {
public:
    static void Describe(DescriptionOf<ProtoGachaTable>& type);
};

} // namespace Brackwen::Sim::Proto
