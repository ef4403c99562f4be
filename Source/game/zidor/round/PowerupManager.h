#pragma once
// The powerups of one player's round. Some are on the cards from the start. The player's daubs charge the powerups that
// the player brought, one after the other, and the player activates each when it is charged. A powerup on a space acts
// when the space is daubed.
//
//     if (sim->PowerupManager()->CanActivatePowerup()) sim->PowerupManager()->ActivatePowerup();
//
// Random spaces come from orders that were drawn with the cards (ZidorCardData::RandomVisit). PowerupManager itself
// only draws random numbers to roll tables.
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/ZidorSim.h"

namespace Vintrel::Sim::ZidorSim {

class PowerupManager;
class PreplacedPowerups;

struct DaubedPowerup {
    Ref<ProtoPowerup> Powerup;
    Ref<SpaceData> Space; // the space on which it was
    DaubLootContext Daub;
    ZidorCardData::SpaceList Route = {}; // for a powerup that moves on to other spaces
    std::optional<AnimData> Animation = {};
};

// How a kind of powerup behaves. PowerupBehaviors.cpp has a row for each.
struct PowerupKind {
    enum class Way { None, Path, Around }; // how it moves on from its own space

    void (PowerupManager::*onDaubed)(const DaubedPowerup&) = nullptr; // called when its own space is daubed
    Ref<SpaceData> (ZidorCardData::*freeDaub)() const = nullptr;      // finds a space for a free daub
    bool goesToCards = false;                               // activating it puts it on cards, even without PlacedOnCard
    Way way = Way::None;                                    // the spaces on its way are reserved for it
    bool delaysDaubs = false;                               // each of its daubs is shown at its own time
    bool givesLoot = false;                                 // the loot flies to the player
    std::optional<Brackwen::Sim::LootType> multiplies = {}; // the loot of the round that it multiplies
    bool isTurn = false;                                    // the telemetry reports its daubs as the player's turns
};

class PowerupManager final : public Object {
public:
    static const PowerupKind& KindOf(PowerupBehavior behavior);

    using PowerupRef = ProtoRef<ProtoPowerup>;
    using PowerupCounts = Dictionary<PowerupRef, int32_t>;

    PowerupManager() = default; // for loading
    // Throws KeyNotFoundException for a number of cards that the room doesn't have.
    PowerupManager(const Ref<ZidorSim>& sim, int32_t cardCount, Array<PowerupRef> ownedPowerups, int32_t bonusIndex);
    static void Describe(DescriptionOf<PowerupManager>& type);

    // Places the powerups that are on the cards from the start: those of the room, its live events or the script. The
    // multipliers increase their number.
    void PreplacePowerups(const PowerupCounts& multipliers, const std::optional<Array<PowerupRef>>& scripted);

    const Array<PowerupRef>& OwnedPowerups() const noexcept { return _ownedPowerups; }
    int32_t CurrentPowerupIndex() const noexcept { return _currentPowerupIndex; }
    Ref<ProtoPowerup> NextPowerup() const; // null after the last
    bool IsBonusPowerup() const noexcept { return _currentPowerupIndex == _bonusPowerupIndex; }
    int32_t PowerupEnergy() const noexcept { return _powerupEnergy; }
    int32_t EnergyToUsePowerup() const noexcept { return _energyToUsePowerup; }
    TimeSpan GetCooldownTimeRemaining() const; // zero or less when there is none

    bool AddPowerupEnergy(); // for a daub of the player; false if it charged nothing
    bool CanActivatePowerup() const;
    void ActivatePowerup();
    void CheatActivatePowerup(int32_t cardIndex, int32_t spaceIndex, const Ref<ProtoPowerup>& powerup);
    void PowerupWasDaubed(const DaubedPowerup& daubed);

    int32_t GetPowerupUsageCount(const PowerupRef& powerup) const;
    int32_t GetPowerupDaubCount(const PowerupRef& powerup) const;
    int32_t GetCasinoPowerupsDaubed() const;
    const PowerupCounts& GetUsedPowerups() const noexcept { return _usedPowerups; }
    int32_t GetTotalPlacedPowerups() const noexcept { return _totalPlacedPowerups; }

private:
    // For content.
    int32_t UsageCountOf(const Ref<ProtoPowerup>& powerup) const { return GetPowerupUsageCount(powerup); }
    int32_t DaubCountOf(const Ref<ProtoPowerup>& powerup) const { return GetPowerupDaubCount(powerup); }

    Ref<ZidorSim> Sim() const { return _sim.Lock(); }
    std::vector<Ref<ZidorCardData>> OpenCards() const;
    bool IsCoolingDown() const;

    // Placing.
    void SetupPowerups(ZidorCardData& card, const PreplacedPowerups& list, const PowerupCounts& multipliers);
    void RandomlyPlacePowerupOnCard(const Ref<ProtoPowerup>& powerup, ZidorCardData& card, bool isPrePlaced,
                                    int32_t orderIndex);
    Ref<SpaceData> FindPlaceFor(const ProtoPowerup& powerup, const ZidorCardData& card) const;
    Ref<ProtoPowerup> RollPowerup(const Ref<ProtoPowerup>& powerup) const;
    void PublishAdded(const SpaceData& space, const Ref<ProtoPowerup>& powerup, bool isPrePlaced, int32_t orderIndex);

    // Activating.
    void ExecuteActivatedPowerupEffect(const Ref<ProtoPowerup>& powerup);
    void PlaceOnOpenCards(const Ref<ProtoPowerup>& powerup, int32_t firstOrderIndex);
    void FreeDaubEachCard(const Ref<ProtoPowerup>& powerup);
    void PublishActivated(const Ref<ProtoPowerup>& powerup) const;

    // What daubed powerups do: PowerupBehaviors.cpp.
    void RemoveFromOtherCards(const DaubedPowerup& daubed);
    void OpenTreasureChest(const DaubedPowerup& daubed);
    void GiveLoot(const DaubedPowerup& daubed);
    void FreeDaub(const DaubedPowerup& daubed);
    void InstantZidor(const DaubedPowerup& daubed);
    void MultiplyLoot(const DaubedPowerup& daubed);
    void RemoveCooldown(const DaubedPowerup& daubed);
    void DaubSets(const DaubedPowerup& daubed);
    void DaubRoute(const DaubedPowerup& daubed);
    void DaubAround(const DaubedPowerup& daubed);
    void Daub(const DaubedPowerup& from, const SpaceData& space, std::optional<AnimData> animation = {});
    void CheckCard(const DaubedPowerup& daubed);

    WeakRef<ZidorSim> _sim;
    Array<PowerupRef> _ownedPowerups; // in the order in which they are activated
    int32_t _currentPowerupIndex = 0, _bonusPowerupIndex = 0;
    int32_t _powerupEnergy = 0, _energyToUsePowerup = 2;
    bool _cooldownIsActive = true; // after an activation the next powerup has to wait
    SimTimeSpan _cooldownTimeSpan;
    SimTime _cooldownTime; // when the cooldown ends
    PowerupCounts _usedPowerups, _daubedPowerups;
    int32_t _totalPlacedPowerups = 0;
};

} // namespace Vintrel::Sim::ZidorSim
