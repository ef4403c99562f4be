#include "game/zidor/content/PowerupEntries.h"

#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/round/ZidorSim.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(SameCategoryResolutionMethod, Replace, Add, Skip)
QZ_ENUMERATION(SamePowerupResolutionMethod, Override, Stack, Defer)

COMPONENT(PowerupEntry, KEY(Powerup, "powerup_proto").Resolved(), KEY(Amount, "amount"),
          KEY(ZidorNumber, "zidor_number"))
void PowerupEntry::Validate(IValidationServices& services) {
    ProtoComponent::Validate(services);
    if (ZidorNumber < 0 || ZidorNumber > 90) services.RecordError("Value for 'zidor_card_index' must be within 1-90");
}

COMPONENT(PowerupBundlePowerupEntry, KEY(Powerup, "powerup_proto").Resolved())
COMPONENT(EventPreplacedPowerups, KEY(Rooms, "rooms"), KEY(Powerups, "powerups").Validated(),
          KEY(SameCategoryResolution, "same_category_resolution"))
COMPONENT(EventPowerupMultiplier, KEY(Powerup, "powerup_proto"), KEY(MultipliersByBetLevel, "multipliers_by_bet_level"),
          KEY(SameCategoryResolution, "same_category_resolution"),
          KEY(SamePowerupResolution, "same_powerup_resolution"))
COMPONENT(EventPowerupMultipliers, KEY(Rooms, "rooms"), KEY(Multipliers, "multipliers"))

} // namespace Brackwen::Sim::Proto
