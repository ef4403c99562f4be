#include "game/zidor/content/ProtoScriptedZidorGame.h"

#include "game/MetaSimulation.h"
#include "game/resources/ProtoResource.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

void ProtoScriptedZidorGame::Describe(DescriptionOf<ProtoScriptedZidorGame>& type) {
    using Self = ProtoScriptedZidorGame;
    ProtoDescription b(type);
    b.Category("scripted_zidor_games");
    QZ_KEY(Requirement, "requirement").Required("Proto scripted games must define requirements").Validated();
    QZ_KEY(CompletionRequirement, "completion_requirement").Validated();
    QZ_KEY(DaubHintsActive, "daub_hints_active");
    QZ_KEY(TotalBingos, "total_bingos");
    QZ_KEY(ZidorBalls, "zidor_balls");
    QZ_KEY(ZidorCardNumbers, "zidor_cards");
    QZ_KEY(PreplacedPowerups, "preplaced_powerups");
    QZ_KEY(PowerupsPlacements, "powerups_placements");
    QZ_KEY(MaxCollectibleContainers, "max_collectible_containers");
    QZ_KEY(MaxXP, "max_xp");
    QZ_EACH(QZ_SERIALIZED_FIELD, AllowedResourceLoot)
}

void ProtoScriptedZidorGame::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    for (const JsonNode& allowed : json.GetArrayAsObjects("allowed_resource_loot")) {
        ProtoRef<ProtoResource> resource;
        int32_t limit = 0;
        allowed.GetValue("proto_resource", resource);
        allowed.GetValue("limit", limit);
        AllowedResourceLoot.Add(resource.ProtoID(), limit);
    }
}

void ProtoScriptedZidorGame::Validate(IValidationServices& services) {
    if (!PowerupsPlacements.empty() && PowerupsPlacements.size() != ZidorCardNumbers.size())
        services.RecordError(Format("Mismatched bingo card ({0}) and powerup placement ({1}) counts",
                                    ZidorCardNumbers.size(), PowerupsPlacements.size()));
    ProtoObject::Validate(services);
}

} // namespace Brackwen::Sim::Proto
