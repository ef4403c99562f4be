#pragma once
// How rooms and live events refer to powerups.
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
    Ref<Express::CompiledExpression<PowerupContext, int32_t>> Amount; // how many, on random spaces; null: none
    int32_t ZidorNumber = 0;                                          // if not 0, the space with this number gets one
};

// A powerup in a bundle, or one that replaces another.
class PowerupBundlePowerupEntry final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<PowerupBundlePowerupEntry>& type);

    ProtoRef<ProtoPowerup> Powerup;
};

using PreplacedPowerupTable = ProtoRandomTable<PowerupContext, PowerupEntry>;

// What happens when a live event adds a powerup to cards that already have two of its category, or a multiplier for a
// powerup when that powerup, or another of its category, already has one.
enum class SameCategoryResolutionMethod : int32_t { Replace, Add, Skip };
void Describe(DescriptionOf<SameCategoryResolutionMethod>& type);
enum class SamePowerupResolutionMethod : int32_t { Override, Stack, Defer };
void Describe(DescriptionOf<SamePowerupResolutionMethod>& type);

// The powerups that a live event puts on the cards of these rooms.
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

// By how much a live event multiplies the numbers of powerups on the cards of these rooms.
class EventPowerupMultipliers final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<EventPowerupMultipliers>& type);

    Array<ProtoRef<ProtoZidorRoom>> Rooms;
    Array<Ref<EventPowerupMultiplier>> Multipliers;
};

} // namespace Brackwen::Sim::Proto
