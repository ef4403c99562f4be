#pragma once
// A scripted round that teaches new players the game. Its balls, cards, powerups and number of bingos are fixed.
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

    Ref<ProtoRequirement<MetaSimContext>> Requirement; // must be met for the round to be offered
    Ref<ProtoRequirement<IScriptedZidorGameResultContext>> CompletionRequirement;
    bool DaubHintsActive = false;
    int32_t TotalBingos = 0;                // in the whole round, regardless of the number of cards
    Array<int32_t> ZidorBalls;              // in calling order
    Array<Array<int32_t>> ZidorCardNumbers; // numbers of each card, space by space
    std::optional<Array<ProtoRef<ProtoPowerup>>> PreplacedPowerups; // if unset, the room's powerups are used
    Array<Array<Array<int32_t>>> PowerupsPlacements;                // order of the spaces, by card and RandomVisit
    int32_t MaxCollectibleContainers = 0, MaxXP = 0;                // exclusive limits for the round's rewards
    Dictionary<int32_t, int32_t> AllowedResourceLoot;               // maximum amounts, by resource id
};

} // namespace Brackwen::Sim::Proto
