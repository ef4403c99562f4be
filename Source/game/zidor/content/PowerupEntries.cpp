#include "game/zidor/content/PowerupEntries.h"

#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/round/ZidorSim.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(SameCategoryResolutionMethod, Replace, Add, Skip)
QZ_ENUMERATION(SamePowerupResolutionMethod, Override, Stack, Defer)

QZ_CONTENT_PART(PowerupEntry, QZ_KEY(Powerup, "powerup_proto").Required(), QZ_KEY(Amount, "amount"),
                QZ_KEY(ZidorNumber, "zidor_number"))
void PowerupEntry::Validate(IValidationServices& services) {
    ProtoComponent::Validate(services);
    if (ZidorNumber < 0 || ZidorNumber > 90) services.RecordError("Value for 'zidor_card_index' must be within 1-90");
}

QZ_CONTENT_PART(PowerupBundlePowerupEntry, QZ_KEY(Powerup, "powerup_proto").Required())
QZ_CONTENT_PART(EventPreplacedPowerups, QZ_KEY(Rooms, "rooms"), QZ_KEY(Powerups, "powerups").Required().Validated(),
                QZ_KEY(SameCategoryResolution, "same_category_resolution"))
QZ_CONTENT_PART(EventPowerupMultiplier, QZ_KEY(Powerup, "powerup_proto"),
                QZ_KEY(MultipliersByBetLevel, "multipliers_by_bet_level"),
                QZ_KEY(SameCategoryResolution, "same_category_resolution"),
                QZ_KEY(SamePowerupResolution, "same_powerup_resolution"))
QZ_CONTENT_PART(EventPowerupMultipliers, QZ_KEY(Rooms, "rooms"), QZ_KEY(Multipliers, "multipliers"))

} // namespace Brackwen::Sim::Proto
