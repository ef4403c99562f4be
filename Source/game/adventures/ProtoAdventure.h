#pragma once
// A campaign on the city map, with casinos that the player unlocks one after the other.
//
//     "adventures": {"campaign_01": {"friendly_name": "^The world tour^", "activate_on_start": true,
//                                    "points": ["adventure_points.london", "adventure_points.paris"]}}
#include "core/localization/LocalizedString.h"
#include "game/adventures/ProtoAdventurePoint.h"

namespace Brackwen::Sim::Proto {

class ProtoFTUESequence;

enum class AdventureType : int32_t { Campaign };
void Describe(DescriptionOf<AdventureType>& type);

class ProtoAdventure final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoAdventure>& type);
    void Validate(IValidationServices& services) override;

    Ref<LocalizedString> FriendlyName, Description;
    std::string Icon;
    AdventureType Type = AdventureType::Campaign;
    bool ActivateOnStart = false; // every player has this adventure
    bool ToasterOnStart = true;
    Ref<LocalizedString> OnStartToasterMessage;
    int32_t Priority = 0;
    Ref<ProtoRequirement<AdventureContext>> UnlockRequirements, CompleteRequirements;
    Ref<LootTable<AdventureContext>> Rewards; // rewards for completing the adventure
    Array<ProtoRef<ProtoAdventurePoint>> Points;
    ProtoRef<ProtoFTUESequence> FTUEOnActivate;
    FixedPointNumber CameraMoveTimePerCasino;
    Ref<Express::CompiledExpression<AdventureContext, int32_t>> DefaultCasinoIndex; // the map shows this casino first
};

// A predefined state of the game that testers can jump to with DEBUG_MidGameStateCmd.
class ProtoStateDefinitions final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoStateDefinitions>& type);

    Ref<LootTable<ILootTableContext>> LootTable; // everything that the player owns in this state
    Array<ProtoRef<ProtoAdventure>> ActiveAdventures, CompletedAdventures;
    Array<ProtoRef<ProtoAdventurePoint>> CompletedAdventurePoints;
};

} // namespace Brackwen::Sim::Proto
