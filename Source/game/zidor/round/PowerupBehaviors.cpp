// The effects of powerups when their space is daubed. If a powerup daubs a space with another powerup, the other
// powerup takes effect immediately, before the first one has finished.
#include "core/helpers/Dictionaries.h"
#include "core/logging/QzLogger.h"
#include "game/loot/LootContainers.h"
#include "game/loot/Reward.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/PowerupManager.h"

namespace Vintrel::Sim::ZidorSim {

const PowerupKind& PowerupManager::KindOf(PowerupBehavior behavior) {
    using enum PowerupBehavior;
    using enum PowerupKind::Movement;
    using Self = PowerupManager;
    using Card = ZidorCardData;
    static constexpr std::pair<PowerupBehavior, PowerupKind> cKinds[] = {
        {TreasureChest, {.onDaubed = &Self::OpenTreasureChest, .givesLoot = true}},
        {Chips, {.onDaubed = &Self::GiveLoot, .givesLoot = true}},
        {OtherCurrency, {.onDaubed = &Self::GiveLoot, .givesLoot = true}},
        {XP, {.onDaubed = &Self::GiveLoot}},
        {FreeDaub, {.onDaubed = &Self::FreeDaub, .freeDaub = &Card::GetRandomUndaubedSpace, .countsAsTurn = true}},
        {SingeRoomFreeDaub, {.onDaubed = &Self::FreeDaub, .freeDaub = &Card::GetRandomUndaubedSpaceIsPartOfItem}},
        {InstantZidor, {.onDaubed = &Self::InstantZidor}},
        {Multiplier_Currency, {.onDaubed = &Self::MultiplyLoot, .multiplies = LootType::Resource}},
        {Multiplier_XP, {.onDaubed = &Self::MultiplyLoot, .multiplies = LootType::PlayerExperience}},
        {CooldownRemoval, {.onDaubed = &Self::RemoveCooldown}},
        {DaubSpaces, {.onDaubed = &Self::DaubSets, .goesToCards = true}},
        {ChainDaubSpace, {.onDaubed = &Self::DaubSets, .goesToCards = true, .delaysDaubs = true}},
        {DaubRandomAdjacentSpaces,
         {.onDaubed = &Self::DaubRoute, .goesToCards = true, .movement = Path, .delaysDaubs = true}},
        {DaubRandomAdjacentSpacesAround,
         {.onDaubed = &Self::DaubAround, .goesToCards = true, .movement = Around, .delaysDaubs = true}},
    };
    static constexpr PowerupKind cUnknown;
    const auto kind = std::ranges::find(cKinds, behavior, &std::pair<PowerupBehavior, PowerupKind>::first);
    return kind == std::end(cKinds) ? cUnknown : kind->second;
}

void PowerupManager::PowerupWasDaubed(const DaubedPowerup& daubed) {
    const int32_t count = ++_daubedPowerups[daubed.Powerup];
    const int32_t limit = daubed.Powerup->DaubLimit;
    if (limit != 0 && count >= limit) RemoveFromOtherCards(daubed);
    if (const auto onDaubed = KindOf(daubed.Powerup->Behavior).onDaubed) (this->*onDaubed)(daubed);
}

void PowerupManager::RemoveFromOtherCards(const DaubedPowerup& daubed) {
    const Ref<ZidorSim> sim = Sim();
    int32_t order = 0;
    for (const Ref<ZidorCardData>& card : sim->GetZidorCards()) {
        if (card->CardIndex() == daubed.Space->CardIndex()) continue;
        for (const Ref<SpaceData>& space : card->Spaces()) {
            if (PowerupRef(space->Powerup()) != PowerupRef(daubed.Powerup)) continue;
            space->SetPowerup(nullptr);
            sim->Publish(PowerupRemovedFromSpaceEvent{card->CardIndex(), space->Value(), daubed.Powerup, order++});
        }
    }
}

// Loot.

static void WarnOfMissingLoot(std::string_view kind, const ProtoPowerup& powerup) {
    QzLogger::LogWarning("PowerupManager",
                         "No powerup loot found for {0} powerup '{1}'. A definition should be added, or the powerup "
                         "should be disabled.",
                         kind, powerup.ProtoName());
}

void PowerupManager::GiveLoot(const DaubedPowerup& daubed) {
    const Ref<ZidorSim> sim = Sim();
    const auto table = sim->RoomSim()->Proto()->GetLootTableForPowerup(daubed.Powerup);
    if (!table) return WarnOfMissingLoot("XP or Currency", *daubed.Powerup);
    std::vector<GeneratedLoot> loot = RollLoot(*table, sim->GetPowerupContext());
    sim->AddNonZidorLoot(loot, daubed.Daub);
}

// Uses only the room's loot table for the chest, not the powerup's BuiltInLoot.
void PowerupManager::OpenTreasureChest(const DaubedPowerup& daubed) {
    const Ref<ZidorSim> sim = Sim();
    const auto table = GetOrDefault(sim->RoomSim()->Proto()->PowerupLoot, PowerupRef(daubed.Powerup));
    if (!table) return WarnOfMissingLoot("TreasureChest", *daubed.Powerup);
    std::vector<GeneratedLoot> loot;
    for (const GeneratedLoot& chest : RollLoot(*table, sim->GetPowerupContext())) {
        const auto container = chest.ProtoAs<ProtoLootContainer>();
        if (chest.Type != LootType::LootContainer || !container) {
            QzLogger::LogError("PowerupManager",
                               "GenerateTreasureChestLoot can only process GeneratedLootContainerLoot");
            continue;
        }
        const std::vector<GeneratedLoot> rewards = RollLoot(*container->Rewards, sim->GetBetContext());
        loot.insert(loot.end(), rewards.begin(), rewards.end());
    }
    sim->AddTreasureChestLoot(std::move(loot), daubed.Daub);
}

void PowerupManager::MultiplyLoot(const DaubedPowerup& daubed) { Sim()->AddMultiplier(daubed.Powerup); }

// Other effects.

// Does nothing if the card is locked. Another powerup's daubs may have locked it before they reached this space.
void PowerupManager::InstantZidor(const DaubedPowerup& daubed) {
    if (daubed.Space->Card()->CardState() == ZidorCardData::ECardState::Open)
        Sim()->CallInstantZidor(daubed.Space->CardIndex());
}
void PowerupManager::RemoveCooldown(const DaubedPowerup&) { _cooldownIsActive = false; } // a running cooldown continues

// Daubs.

// Skips daubed spaces, because each space pays only once. A path may return to a space, or another powerup may have
// daubed the space first.
void PowerupManager::Daub(const DaubedPowerup& from, const SpaceData& space, std::optional<AnimData> animation) {
    if (space.IsDaubed()) return;
    Sim()->DaubSpace(space.CardIndex(), space.Index(), false,
                     {from.Space->CardIndex(), from.Space->Value(), from.Powerup}, std::move(animation));
}
void PowerupManager::CallCompletedBingos(const DaubedPowerup& daubed) {
    Sim()->CheckToZidorOnCard(daubed.Space->CardIndex(), false);
}

void PowerupManager::FreeDaub(const DaubedPowerup& daubed) {
    const auto findSpace = KindOf(daubed.Powerup->Behavior).freeDaub;
    const Ref<ZidorCardData> card = daubed.Space->Card();
    for (int32_t i = 0; i < daubed.Powerup->Amount; ++i)
        if (const Ref<SpaceData> space = (*card.*findSpace)()) Daub(daubed, *space);
    CallCompletedBingos(daubed);
}

// Delays each daub of a chain, so that the client shows the daubs one after the other.
void PowerupManager::DaubSets(const DaubedPowerup& daubed) {
    const ProtoPowerup& powerup = *daubed.Powerup;
    const bool isChain = KindOf(powerup.Behavior).delaysDaubs;
    const auto context = New<CardSpaceContext>(Sim(), daubed.Space);
    float delay = 0;
    for (const Ref<ProtoDaubSet>& set : powerup.DaubSets)
        for (const Ref<SpaceData>& space : set->GetValidDaubedSpaces(context)) {
            if (!space || space->IsDaubed()) continue;
            std::optional<AnimData> animation;
            if (isChain)
                animation = AnimData{.PowerupData = daubed.Powerup, .DelayAnimTime = delay += powerup.AnimTime};
            Daub(daubed, *Ref<SpaceData>(space), std::move(animation));
        }
    CallCompletedBingos(daubed);
}

void PowerupManager::DaubRoute(const DaubedPowerup& daubed) {
    const ZidorCardData::SpaceList& route = daubed.Route;
    const float step = daubed.Powerup->AnimTime;
    // If this powerup's space was daubed by another powerup's path, that path is shown first.
    const AnimData source = daubed.Animation.value_or(AnimData());
    const float start = source.DelayAnimTime + (source.SecondTimeDirection == GridStep() ? 0 : step);
    for (size_t i = 0; i < route.size(); ++i) {
        AnimData animation{.PowerupData = daubed.Powerup,
                           .DelayAnimTime = start + step * static_cast<float>(i + 1),
                           .TimeToEnd = step * static_cast<float>(route.size() - 1 - i)};
        if (i + 1 < route.size()) animation.Direction = ZidorSim::GetDirectionVector(*route[i], *route[i + 1]);
        Daub(daubed, *route[i], std::move(animation));
    }
    CallCompletedBingos(daubed);
}

void PowerupManager::DaubAround(const DaubedPowerup& daubed) {
    const float start = daubed.Animation.value_or(AnimData()).DelayAnimTime;
    const AnimData animation{.PowerupData = daubed.Powerup, .DelayAnimTime = start + daubed.Powerup->AnimTime};
    for (const Ref<SpaceData>& space : daubed.Route) Daub(daubed, *space, animation);
    CallCompletedBingos(daubed);
}

} // namespace Vintrel::Sim::ZidorSim
