#pragma once
// The powerups in one player's round. Some of them are on the cards from the start, and take effect when their space is
// daubed. The player brings other powerups to the round. They are charged by the player's daubs, one after the other,
// and the player activates each powerup when it is charged.
//
//     if (sim->PowerupManager()->CanActivatePowerup()) sim->PowerupManager()->ActivatePowerup();
//
// PowerupManager uses random numbers only to roll tables. To choose spaces, it uses the random orders that were
// generated with each card (ZidorCardData::RandomVisit).
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/ZidorSim.h"

namespace Vintrel::Sim::ZidorSim {

class PowerupManager;
class PreplacedPowerups;

struct DaubedPowerup {
    Ref<ProtoPowerup> Powerup;
    Ref<SpaceData> Space; // the powerup's space
    DaubLootContext Daub;
    ZidorCardData::SpaceList Route = {}; // other spaces that the powerup daubs (PowerupKind)
    std::optional<AnimData> Animation = {};
};

// The behaviour of a kind of powerup. PowerupBehaviors.cpp has a table of all kinds.
struct PowerupKind {
    enum class Movement { None, Path, Around }; // other spaces that are daubed: a path, or the adjacent spaces

    void (PowerupManager::*onDaubed)(const DaubedPowerup&) = nullptr; // called when the powerup's space is daubed
    Ref<SpaceData> (ZidorCardData::*freeDaub)() const = nullptr;      // finds a space for a free daub
    bool goesToCards = false;           // activation places the powerup on cards, even without PlacedOnCard
    Movement movement = Movement::None; // other spaces to daub; they are reserved, so that no other powerup picks them
    bool delaysDaubs = false;           // the client shows each daub after the delay in its AnimData
    bool givesLoot = false;             // the client shows the loot flying to the player
    std::optional<Brackwen::Sim::LootType> multiplies = {}; // type of loot that the powerup multiplies
    bool countsAsTurn = false;                              // the telemetry reports its daubs as the player's turns
};

class PowerupManager final : public Object {
public:
    static const PowerupKind& KindOf(PowerupBehavior behavior);

    using PowerupRef = ProtoRef<ProtoPowerup>;
    using PowerupCounts = Dictionary<PowerupRef, int32_t>;

    PowerupManager() = default; // for deserialization
    // Throws KeyNotFoundException if `cardCount` isn't 1, 2 or 4.
    PowerupManager(const Ref<ZidorSim>& sim, int32_t cardCount, Array<PowerupRef> ownedPowerups, int32_t bonusIndex);
    static void Describe(DescriptionOf<PowerupManager>& type);

    // Places the powerups that are on the cards from the start: either the scripted powerups, or those of the room and
    // its live events. The numbers of the latter are multiplied by `multipliers`.
    void PreplacePowerups(const PowerupCounts& multipliers, const std::optional<Array<PowerupRef>>& scripted);

    const Array<PowerupRef>& OwnedPowerups() const noexcept { return _ownedPowerups; }
    int32_t CurrentPowerupIndex() const noexcept { return _currentPowerupIndex; }
    Ref<ProtoPowerup> NextPowerup() const; // null after the last one
    bool IsBonusPowerup() const noexcept { return _currentPowerupIndex == _bonusPowerupIndex; }
    int32_t PowerupEnergy() const noexcept { return _powerupEnergy; }
    int32_t EnergyToUsePowerup() const noexcept { return _energyToUsePowerup; }
    TimeSpan GetCooldownTimeRemaining() const; // not positive if there is no cooldown

    bool AddPowerupEnergy(); // called for the player's daubs; returns false if nothing was charged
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
    // Wrappers for content expressions.
    int32_t UsageCountOf(const Ref<ProtoPowerup>& powerup) const { return GetPowerupUsageCount(powerup); }
    int32_t DaubCountOf(const Ref<ProtoPowerup>& powerup) const { return GetPowerupDaubCount(powerup); }

    Ref<ZidorSim> Sim() const { return _sim.Lock(); }
    std::vector<Ref<ZidorCardData>> GetOpenCards() const;
    bool IsCoolingDown() const;

    // Placing.
    void SetupPowerups(ZidorCardData& card, const PreplacedPowerups& list, const PowerupCounts& multipliers);
    void RandomlyPlacePowerupOnCard(const Ref<ProtoPowerup>& powerup, ZidorCardData& card, bool isPrePlaced,
                                    int32_t orderIndex);
    Ref<SpaceData> FindSpaceFor(const ProtoPowerup& powerup, const ZidorCardData& card) const;
    Ref<ProtoPowerup> RollPowerup(const Ref<ProtoPowerup>& powerup) const;
    void PublishAdded(const SpaceData& space, const Ref<ProtoPowerup>& powerup, bool isPrePlaced, int32_t orderIndex);

    // Activating.
    void ExecuteActivatedPowerupEffect(const Ref<ProtoPowerup>& powerup);
    void PlaceOnOpenCards(const Ref<ProtoPowerup>& powerup, int32_t firstOrderIndex);
    void FreeDaubEachCard(const Ref<ProtoPowerup>& powerup);
    void PublishActivated(const Ref<ProtoPowerup>& powerup) const;

    // Effects of daubed powerups (PowerupBehaviors.cpp).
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
    void CallCompletedBingos(const DaubedPowerup& daubed);

    WeakRef<ZidorSim> _sim;
    Array<PowerupRef> _ownedPowerups; // in activation order
    int32_t _currentPowerupIndex = 0, _bonusPowerupIndex = 0;
    int32_t _powerupEnergy = 0, _energyToUsePowerup = 2;
    bool _cooldownIsActive = true; // whether activating a powerup starts a cooldown
    SimTimeSpan _cooldownTimeSpan;
    SimTime _cooldownTime; // end of the latest cooldown
    PowerupCounts _usedPowerups, _daubedPowerups;
    int32_t _totalPlacedPowerups = 0;
};

} // namespace Vintrel::Sim::ZidorSim
