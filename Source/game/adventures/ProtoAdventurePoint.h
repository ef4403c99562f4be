#pragma once
// An adventure point in the content: a casino with its rooms. Its rank, shown as stars, increases with each completed
// sticker collection.
//
//     "adventure_points": {"london": {"rooms": ["zidor_rooms.london"], "locked_template": "Map/Locked",
//         "level_templates": ["Map/London0", "Map/London1"],
//         "rank_data": [{"rank_up_collection": "sticker_collections.london_1"}, …],
//         "unlock_requirements": {"exp": "Sim.Player.Level >= 5"}, "rewards": {…}}}
#include "game/ProtoRequirement.h"
#include "game/adventures/AdventureContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;
class ProtoStickerCollection;
class ProtoZidorRoom;

class DecayResetItem final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<DecayResetItem>& type);

    ProtoRef<ProtoResource> Resource;
    int32_t Amount = 0;
};

class RankData final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<RankData>& type);

    ProtoRef<ProtoStickerCollection> RankUpCollection; // completing this collection leads to the next rank
    TimeSpan DecayTime;
    Array<Ref<DecayResetItem>> DecayResetItems;
};

class ProtoAdventurePoint final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoAdventurePoint>& type);
    void Validate(IValidationServices& services) override;

    std::string Name() const { return std::string(ProtoName()); }
    bool CanBeCompleted() const { return MaxCompletions > 0; }
    int32_t MaxStars() const { return static_cast<int32_t>(PerRankData.size()) - 1; }
    const Ref<RankData>& GetRankData(int32_t stars) const { // `stars` is clamped to MaxStars()
        return PerRankData.at(static_cast<size_t>(std::min(stars, MaxStars())));
    }

    Array<ProtoRef<ProtoZidorRoom>> ProtoRooms;
    std::string FriendlyName, Background;
    bool Required = true; // whether the adventure can't be completed without it
    bool Hidden = false;  // whether the map omits it
    int32_t MaxCompletions = 1;
    Ref<ProtoRequirement<AdventureContext>> UnlockRequirements;
    Ref<ProtoRequirement<AdventurePointContext>> HighlightRequirements;
    Array<std::string> LevelTemplates; // the casino's appearance on the map, indexed by stars
    std::string LockedTemplate;
    Ref<LootTable<AdventurePointLootContext>> Rewards;
    Array<Ref<RankData>> PerRankData; // indexed by the player's stars
    Ref<Express::CompiledExpression<AdventurePointContext, int32_t>> DefaultBetLevel;
};

} // namespace Brackwen::Sim::Proto
