#include "game/zidor/round/PowerupManager.h"

#include "core/helpers/Dictionaries.h"
#include "core/logging/QzLogger.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/loot/RollStrategy.h"
#include "game/quests/StickerCollections.h"
#include "game/zidor/round/PreplacedPowerups.h"

namespace Vintrel::Sim::ZidorSim {

void PowerupManager::Describe(DescriptionOf<PowerupManager>& type) {
    using Self = PowerupManager;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _sim, _ownedPowerups, _currentPowerupIndex, _bonusPowerupIndex, _powerupEnergy,
            _energyToUsePowerup, _cooldownIsActive, _cooldownTimeSpan, _cooldownTime, _usedPowerups, _daubedPowerups,
            _totalPlacedPowerups)
    QZ_EACH(QZ_PROPERTY, NextPowerup, PowerupEnergy, EnergyToUsePowerup, CurrentPowerupIndex, OwnedPowerups)
    QZ_EACH(QZ_METHOD, GetTotalPlacedPowerups, GetCasinoPowerupsDaubed, GetCooldownTimeRemaining, IsBonusPowerup,
            CanActivatePowerup, GetUsedPowerups)
    type.Method("GetPowerupUsageCount", &Self::UsageCountOf, {"powerup"});
    type.Method("GetPowerupDaubCount", &Self::DaubCountOf, {"powerup"});
}

PowerupManager::PowerupManager(const Ref<ZidorSim>& sim, int32_t cardCount, Array<PowerupRef> ownedPowerups,
                               int32_t bonusIndex)
    : _sim(sim), _ownedPowerups(std::move(ownedPowerups)), _bonusPowerupIndex(bonusIndex) {
    const Ref<ProtoZidorRoom> room = sim->RoomSim()->Proto();
    _cooldownTimeSpan = sim->GetFrameTimeSpan(room->PowerupCooldowns().At(cardCount));
    const auto option =
        std::ranges::find(room->CardAmountsAvailable, cardCount, [](const auto& each) { return each->Amount; });
    if (option != room->CardAmountsAvailable.end()) {
        _energyToUsePowerup = (*option)->EnergyCost;
        QzLogger::LogDebug("PowerupManager", "Valid powerup energy cost {0} found for card amount {1}",
                           _energyToUsePowerup, cardCount);
    }
    if (const Ref<ProtoPowerup> next = NextPowerup()) sim->Publish(NextPowerupEvent{next});
}

std::vector<Ref<ZidorCardData>> PowerupManager::GetOpenCards() const {
    std::vector<Ref<ZidorCardData>> cards;
    for (const Ref<ZidorCardData>& card : Sim()->GetZidorCards())
        if (card->CardState() == ZidorCardData::ECardState::Open) cards.push_back(card);
    return cards;
}

// Placing.

void PowerupManager::PreplacePowerups(const PowerupCounts& multipliers,
                                      const std::optional<Array<PowerupRef>>& scripted) {
    const Ref<ZidorSim> sim = Sim();
    const Ref<PreplacedPowerupTable> table = sim->RoomSim()->Proto()->PreplacedPowerups;
    for (const Ref<ZidorCardData>& card : sim->GetZidorCards()) {
        if (scripted) {
            int32_t order = 0;
            for (const PowerupRef& powerup : *scripted) {
                ++_totalPlacedPowerups;
                RandomlyPlacePowerupOnCard(powerup.Proto(), *card, true, order++);
            }
        } else if (table) {
            SetupPowerups(*card, PreplacedPowerups(table, sim->GetEventPreplacedPowerups(), sim->GetPowerupContext()),
                          multipliers);
        }
    }
}

// Places the entries with a ZidorNumber first. Each ForEach rolls the list again.
void PowerupManager::SetupPowerups(ZidorCardData& card, const PreplacedPowerups& list,
                                   const PowerupCounts& multipliers) {
    int32_t order = 0;
    list.ForEach([&](const PowerupEntry& entry) {
        if (entry.ZidorNumber == 0) return;
        const Ref<SpaceData> space = card.GetSpaceByNumber(entry.ZidorNumber);
        if (!space || space->IsOccupied()) return;
        space->SetPowerup(entry.Powerup.Proto());
        ++_totalPlacedPowerups;
        PublishAdded(*space, entry.Powerup.Proto(), true, order++);
    });
    order = 0;
    const Ref<PowerupContext> context = Sim()->GetPowerupContext();
    list.ForEach([&](const PowerupEntry& entry) {
        if (entry.ZidorNumber != 0) return;
        int32_t amount = entry.Amount ? entry.Amount->Evaluate(context) : 0;
        if (const int32_t* factor = multipliers.Find(entry.Powerup)) amount *= *factor;
        for (amount = std::min(amount, 1000); amount > 0; --amount) { // a card has far fewer than 1000 spaces
            RandomlyPlacePowerupOnCard(entry.Powerup.Proto(), card, true, order++);
            ++_totalPlacedPowerups;
        }
    });
}

void PowerupManager::RandomlyPlacePowerupOnCard(const Ref<ProtoPowerup>& powerup, ZidorCardData& card, bool isPrePlaced,
                                                int32_t orderIndex) {
    const Ref<SpaceData> space = FindSpaceFor(*powerup, card);
    if (!space || card.CardState() == ZidorCardData::ECardState::Locked) return;
    const Ref<ProtoPowerup> placed = RollPowerup(powerup);
    if (powerup->IsSubSymbol)
        space->SetSubSymbolPowerup(placed);
    else
        space->SetPowerup(placed);
    PublishAdded(*space, placed, isPrePlaced, orderIndex);
}

// Returns a random free space. Avoids the powerup's exclusion zones, unless no other space is free.
Ref<SpaceData> PowerupManager::FindSpaceFor(const ProtoPowerup& powerup, const ZidorCardData& card) const {
    using Visit = ZidorCardData::RandomVisit;
    const Visit order = powerup.IsSubSymbol ? Visit::SubSymbolPowerups : Visit::Powerups;
    const auto isFree = [&](const SpaceData& space) {
        return powerup.IsSubSymbol ? !space.IsSubSymbolOccupied() : !space.IsOccupied();
    };
    const auto isExcluded = [&](const SpaceData& space) {
        const auto context = New<CardSpaceContext>(Sim(), card.GetSpace(space.Index()));
        return std::ranges::any_of(powerup.ExclusionZones, [&](const auto& zone) { return zone->Evaluate(context); });
    };
    const Ref<SpaceData> best = card.GetRandomSpaceWithCriteria(
        order, [&](const SpaceData& space) { return isFree(space) && !isExcluded(space); });
    return best ? best : card.GetRandomSpaceWithCriteria(order, isFree);
}

// Returns a random powerup from the PowerupsTable of `powerup`, or `powerup` itself if it has no such table.
Ref<ProtoPowerup> PowerupManager::RollPowerup(const Ref<ProtoPowerup>& powerup) const {
    if (!powerup->PowerupsTable) return powerup;
    const auto& strategies = RandomTables::DefaultRollStrategyFactory::Singleton();
    for (const auto& entry : powerup->PowerupsTable->Roll(strategies, Sim()->GetPowerupContext()))
        return entry->Powerup.Proto();
    throw InvalidOperationException(Format("Powerup '{0}' rolled nothing to be put on a card.", powerup->ProtoPath()));
}

void PowerupManager::PublishAdded(const SpaceData& space, const Ref<ProtoPowerup>& powerup, bool isPrePlaced,
                                  int32_t orderIndex) {
    Sim()->Publish(PowerupAddedToSpaceEvent{space.CardIndex(), space.Value(), powerup, isPrePlaced, orderIndex});
}

// Charging and activating.

Ref<ProtoPowerup> PowerupManager::NextPowerup() const {
    const auto index = static_cast<size_t>(_currentPowerupIndex);
    return index < _ownedPowerups.size() ? _ownedPowerups[index].Proto() : nullptr;
}

bool PowerupManager::IsCoolingDown() const { return Sim()->Now() < _cooldownTime; }
TimeSpan PowerupManager::GetCooldownTimeRemaining() const { return Sim()->GetElapsedTime(_cooldownTime, Sim()->Now()); }

bool PowerupManager::AddPowerupEnergy() {
    if (IsCoolingDown() || _powerupEnergy == _energyToUsePowerup || !NextPowerup()) return false;
    ++_powerupEnergy;
    return true;
}

bool PowerupManager::CanActivatePowerup() const {
    return !IsCoolingDown() && NextPowerup() && _powerupEnergy >= _energyToUsePowerup;
}

void PowerupManager::ActivatePowerup() {
    const Ref<ProtoPowerup> powerup = NextPowerup();
    if (!powerup) throw ArgumentOutOfRangeException("index");
    ++_usedPowerups[powerup];
    _powerupEnergy = 0;
    ++_currentPowerupIndex;
    if (_cooldownIsActive) _cooldownTime = Sim()->Now() + _cooldownTimeSpan;
    ExecuteActivatedPowerupEffect(powerup);
    PublishActivated(powerup);
}

void PowerupManager::ExecuteActivatedPowerupEffect(const Ref<ProtoPowerup>& powerup) {
    if (powerup->PlacedOnCard) {
        _totalPlacedPowerups += static_cast<int32_t>(GetOpenCards().size());
        return PlaceOnOpenCards(powerup, 0);
    }
    const PowerupKind& kind = KindOf(powerup->Behavior); // most kinds have no effect unless they are on a card
    if (kind.freeDaub) FreeDaubEachCard(powerup);
    if (kind.goesToCards) PlaceOnOpenCards(powerup, 1);
}

void PowerupManager::PlaceOnOpenCards(const Ref<ProtoPowerup>& powerup, int32_t firstOrderIndex) {
    for (const Ref<ZidorCardData>& card : GetOpenCards())
        RandomlyPlacePowerupOnCard(powerup, *card, false, firstOrderIndex++);
}

void PowerupManager::FreeDaubEachCard(const Ref<ProtoPowerup>& powerup) {
    const Ref<ZidorSim> sim = Sim();
    const auto findSpace = KindOf(powerup->Behavior).freeDaub;
    for (int32_t i = 0; i < powerup->Amount; ++i)
        for (const Ref<ZidorCardData>& card : GetOpenCards())
            if (const Ref<SpaceData> space = (*card.*findSpace)())
                sim->DaubSpace(card->CardIndex(), space->Index(), false, {-1, -1, powerup});
    for (int32_t card = 0; card < sim->ZidorCardCount(); ++card) sim->CheckToZidorOnCard(card, false);
}

void PowerupManager::PublishActivated(const Ref<ProtoPowerup>& powerup) const {
    const Ref<ZidorSim> sim = Sim();
    sim->Publish(sim->WithRoom(PowerupActivatedEvent{.PowerupUsed = powerup,
                                                     .NextPowerup = NextPowerup(),
                                                     .Index = _currentPowerupIndex,
                                                     .TotalPowerups = static_cast<int32_t>(_ownedPowerups.size())}));
}

void PowerupManager::CheatActivatePowerup(int32_t cardIndex, int32_t spaceIndex, const Ref<ProtoPowerup>& powerup) {
    const Ref<ZidorCardData>& card = Sim()->GetZidorCard(cardIndex);
    const Ref<SpaceData>& space = card->GetSpace(spaceIndex);
    if (card->CardState() == ZidorCardData::ECardState::Open) {
        space->SetPowerup(RollPowerup(powerup));
        PublishAdded(*space, space->Powerup(), false, 0);
    }
    PublishActivated(powerup);
}

// Counts.

int32_t PowerupManager::GetPowerupUsageCount(const PowerupRef& powerup) const {
    return GetOrDefault(_usedPowerups, powerup);
}
int32_t PowerupManager::GetPowerupDaubCount(const PowerupRef& powerup) const {
    return GetOrDefault(_daubedPowerups, powerup);
}
int32_t PowerupManager::GetCasinoPowerupsDaubed() const {
    int32_t total = 0;
    for (const auto& [powerup, count] : _daubedPowerups)
        if (powerup->CasinoSpecific) total += count;
    return total;
}

} // namespace Vintrel::Sim::ZidorSim
