#pragma once
// The powerups that the player owns outside of rounds.
//
//     sim->Powerups()->At(doubleDaub->ProtoID())->Current()
#include "game/resources/StackInventory.h"
#include "game/zidor/content/ProtoPowerup.h"

namespace Brackwen::Sim::Meta {

class PowerupInventory final : public StackInventory<ProtoPowerup> {
public:
    using StackInventory::StackInventory;
    static void Describe(DescriptionOf<PowerupInventory>& type);
};

struct PowerupGrantedEvent {
    Ref<ProtoPowerup> Proto;
    int32_t Amount = 0, UnclaimedAmount = 0; // the amount received, and the excess above the player's limit
    int32_t Balance = 0;
    Dictionary<std::string, std::string> ExtraData;
};

} // namespace Brackwen::Sim::Meta
