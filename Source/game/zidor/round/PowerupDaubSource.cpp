#include "game/zidor/round/PowerupDaubSource.h"

#include "game/zidor/content/ProtoPowerup.h"

namespace Vintrel::Sim::ZidorSim {

void PowerupDaubSource::Describe(DescriptionOf<PowerupDaubSource>& type) {
    using Self = PowerupDaubSource;
    type.Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, _cardIndex, _number, _powerupProto)
    type.Field("CardIndex", &Self::_cardIndex);
    type.Field("Number", &Self::_number);
    type.Field("Powerup", &Self::_powerupProto);
    QZ_EACH(QZ_PROPERTY, IsFromDaub)
}

} // namespace Vintrel::Sim::ZidorSim
