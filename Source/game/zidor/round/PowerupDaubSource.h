#pragma once
// The source of a daub by a powerup: the powerup, and the powerup's space if it was on a card.
#include "content/ProtoRef.h"
#include "game/zidor/Names.h"

namespace Brackwen::Sim::Proto {
class ProtoPowerup;
}

namespace Vintrel::Sim::ZidorSim {

struct PowerupDaubSource {
    int32_t _cardIndex = -1;
    int32_t _number = -1; // the number on the powerup's space
    ProtoRef<ProtoPowerup> _powerupProto;

    static void Describe(DescriptionOf<PowerupDaubSource>& type);

    bool IsFromDaub() const noexcept { return _cardIndex != -1 && _number != -1; }
    bool operator==(const PowerupDaubSource&) const = default;
};

} // namespace Vintrel::Sim::ZidorSim
