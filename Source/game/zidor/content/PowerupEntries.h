#pragma once
// The entries with which rooms and live events refer to powerups.
#include "expressions/CompiledExpression.h"
#include "game/loot/ProtoRandomTable.h"
#include "game/zidor/content/BetContext.h"

namespace Brackwen::Sim::Proto {

class ProtoPowerup;
class ProtoZidorRoom;

// A powerup that is on the cards when the round begins.
class PowerupEntry final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<PowerupEntry>& type);
    void Validate(IValidationServices& services) override;

    ProtoRef<ProtoPowerup> Powerup;
    Ref<Express::CompiledExpression<PowerupContext, int32_t>> Amount; // number of copies on random spaces; none if null
    int32_t ZidorNumber = 0; // if not 0, the powerup is placed on the space with this number
};

// A powerup in a bundle, or a replacement for another powerup.
class PowerupBundlePowerupEntry final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<PowerupBundlePowerupEntry>& type);

    ProtoRef<ProtoPowerup> Powerup;
};

using PreplacedPowerupTable = ProtoRandomTable<PowerupContext, PowerupEntry>;

// Determines what happens when a live event adds a powerup to a card with two powerups of the same category, or a
// multiplier when another powerup of the same category already has one.
enum class SameCategoryResolutionMethod : int32_t { Replace, Add, Skip };
void Describe(DescriptionOf<SameCategoryResolutionMethod>& type);
// Determines what happens when a live event adds a multiplier for a powerup that already has one.
enum class SamePowerupResolutionMethod : int32_t { Override, Stack, Defer };
void Describe(DescriptionOf<SamePowerupResolutionMethod>& type);

// The powerups that a live event places on the cards in `Rooms`.
class EventPreplacedPowerups final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<EventPreplacedPowerups>& type);

    Array<ProtoRef<ProtoZidorRoom>> Rooms;
    Ref<PreplacedPowerupTable> Powerups;
    SameCategoryResolutionMethod SameCategoryResolution = SameCategoryResolutionMethod::Add;
};

class EventPowerupMultiplier final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<EventPowerupMultiplier>& type);

    ProtoRef<ProtoPowerup> Powerup;
    Array<int32_t> MultipliersByBetLevel;
    SameCategoryResolutionMethod SameCategoryResolution = SameCategoryResolutionMethod::Replace;
    SamePowerupResolutionMethod SamePowerupResolution = SamePowerupResolutionMethod::Override;
};

// The factors by which a live event multiplies the number of powerups on the cards in `Rooms`.
class EventPowerupMultipliers final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<EventPowerupMultipliers>& type);

    Array<ProtoRef<ProtoZidorRoom>> Rooms;
    Array<Ref<EventPowerupMultiplier>> Multipliers;
};

} // namespace Brackwen::Sim::Proto
