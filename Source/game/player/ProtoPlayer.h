#pragma once
// Content settings that apply to all players, such as the length of names and the experience required for each level.
//
//     "player": {"default_name": "Player {0}", "min_name_length": 3, "max_name_length": 12,
//                "level_progression_version": 2, "level_progression": [0, 100, 300]}
//
//     player->GetLevelFromXP(150)                                   // 2
//     player->GetXPFor(2, FixedPointNumber::OneHalf)                // 200: halfway to level 3
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "core/localization/LocalizedString.h"
#include "core/numbers/FixedPointNumber.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Meta {
class MetaSimContext;
}

namespace Brackwen::Sim::Proto {

template<class TContext> class ProtoRequirement;

class ProtoPlayer final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPlayer>& type);
    void Validate(IValidationServices& services) override;

    int32_t MaxLevel() const noexcept { return static_cast<int32_t>(LevelProgression.size()); }
    int32_t MaxXP() const noexcept { return LevelProgression.empty() ? 0 : LevelProgression.back(); }
    int32_t GetLevelFromXP(int32_t xp) const;

    const Ref<LootTable<ILootTableContext>>& GetLoot(int32_t level) const; // the reward for reaching the level

    // Returns the XP for `level`, plus `progress` (0 to 1) towards the next level. The result is always below the XP of
    // the next level. `level` is clamped to the range of the table.
    int32_t GetXPFor(int32_t level, FixedPointNumber progress) const;
    FixedPointNumber GetProgress(int32_t level, int32_t xp) const; // between 0 and 1; 0 at the last level

    std::string DefaultName; // "{0}" is replaced by the player's id
    int32_t MinNameLength = 0, MaxNameLength = 0;
    int32_t LevelProgressionVersion = 0;              // incremented when levels change, but not when some are added
    std::vector<int32_t> LevelProgression;            // total experience required for each level, starting with level 1
    Array<Ref<LootTable<ILootTableContext>>> Rewards; // by level, starting with 0; higher levels get the last reward
};

// One of the two words that make up a player's title.
class ProtoPlayerTitleOption final : public ProtoObject {
public:
    enum class ePlayerTitleOptionType : int32_t { Pre, Post };

    static void Describe(DescriptionOf<ProtoPlayerTitleOption>& type);

    Ref<LocalizedString> Title, FriendlyDescription;
    ePlayerTitleOptionType TitleType = ePlayerTitleOptionType::Pre;
    Ref<ProtoRequirement<MetaSimContext>> UnlockRequirement;
    std::string DeepLinkURI;
};
void Describe(DescriptionOf<ProtoPlayerTitleOption::ePlayerTitleOptionType>& type);

} // namespace Brackwen::Sim::Proto
