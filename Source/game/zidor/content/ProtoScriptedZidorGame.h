#pragma once
// A scripted round, from which new players learn the game: its balls, cards, powerups and number of bingos are fixed.
//
//     "scripted_zidor_games": {"first": {"requirement": {"exp": "Sim.Player.Level == 1"}, "total_bingos": 1,
//                                        "zidor_balls": [7, 22, …], "zidor_cards": [[1, 2, …], …]}}
#include "game/MetaSimContext.h"
#include "game/ProtoRequirement.h"
#include "game/zidor/content/RoomContexts.h"

namespace Brackwen::Sim::Proto {

class ProtoPowerup;

class ProtoScriptedZidorGame final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoScriptedZidorGame>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    Ref<ProtoRequirement<MetaSimContext>> Requirement; // the game is only offered if it's met
    Ref<ProtoRequirement<IScriptedZidorGameResultContext>> CompletionRequirement;
    bool DaubHintsActive = false;
    int32_t TotalBingos = 0;                                        // in the round, for any number of cards
    Array<int32_t> ZidorBalls;                                      // in the order of the calls
    Array<Array<int32_t>> ZidorCardNumbers;                         // for each card, space by space
    std::optional<Array<ProtoRef<ProtoPowerup>>> PreplacedPowerups; // if unset, those of the room
    Array<Array<Array<int32_t>>> PowerupsPlacements;                // for each card: orders of spaces, by RandomVisit
    int32_t MaxCollectibleContainers = 0, MaxXP = 0;                // the round must give less than these
    Dictionary<int32_t, int32_t> AllowedResourceLoot;               // maximum amounts, by the resource's id
};

} // namespace Brackwen::Sim::Proto
