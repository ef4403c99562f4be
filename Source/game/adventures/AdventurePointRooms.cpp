// The part of AdventurePoint that manages its rooms, and the bets and card counts that are available there.
#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/liveevents/EventScheduler.h"
#include "game/powerups/PowerupBundles.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"

#include <algorithm>

namespace Brackwen::Sim::Adventures {

bool AdventurePoint::IsVisible() const {
    const Ref<ProtoAdventurePoint> proto = Proto();
    return proto && !proto->Hidden;
}
bool AdventurePoint::IsRequired() const {
    const Ref<ProtoAdventurePoint> proto = Proto();
    return proto && proto->Required;
}

void AdventurePoint::InitializeZidorRoomsList() {
    const Ref<ProtoAdventurePoint> proto = Proto();
    if (!proto) return; // the next session removes points without content
    Array<RoomRef> offered = proto->ProtoRooms;
    for (RoomRef& room : GetActiveEventRooms()) offered.push_back(std::move(room));
    CloseRoomsExcept(offered);
    for (const RoomRef& room : offered)
        if (!ActiveZidorRooms.Contains(room)) ActiveZidorRooms.Add(room, New<ZidorRoom>());
}

void AdventurePoint::CloseRoomsExcept(const Array<RoomRef>& offered) {
    std::vector<RoomRef> gone;
    for (const auto& [room, state] : ActiveZidorRooms)
        if (std::ranges::find(offered, room) == offered.end()) gone.push_back(room);
    for (const RoomRef& room : gone) {
        const Ref<ZidorRoom> closed = ActiveZidorRooms.At(room);
        ActiveZidorRooms.Remove(room);
        for (const auto& [numCards, bundle] : closed->RoomPowerups->AvailablePowerupBundles)
            RefundRound(*MetaSim(), room, bundle->Costs); // the room's powerups can no longer be used
    }
}

bool AdventurePoint::CheckRoomActivatedAndShowing(const RoomRef& room) {
    return !room->Hidden && room->VisibilityRequirement->CheckRequirements(New<UnlockableRoomContext>(RefTo(this)));
}

std::vector<AdventurePoint::RoomRef> AdventurePoint::GetActiveEventRooms() const {
    const Ref<MetaSimulation> sim = MetaSim();
    const Ref<ProtoAdventurePoint> proto = Proto();
    return sim && proto ? sim->EventScheduler()->GetActiveRooms(proto) : std::vector<RoomRef>();
}

std::vector<AdventurePoint::RoomRef> AdventurePoint::GetActiveVisibleZidorRooms() {
    std::vector<RoomRef> rooms;
    for (const auto& [room, state] : ActiveZidorRooms)
        if (CheckRoomActivatedAndShowing(room)) rooms.push_back(room);
    return rooms;
}

std::vector<AdventurePoint::Room> AdventurePoint::GetUnlockedRooms() {
    const auto context = New<UnlockableRoomContext>(RefTo(this));
    std::vector<Room> rooms;
    for (const RoomRef& room : Proto()->ProtoRooms)
        if (room->UnlockRequirement->CheckRequirements(context)) rooms.push_back(room.Proto());
    return rooms;
}

std::vector<AdventurePoint::Room> AdventurePoint::LatestUnseenRoomUnlocks() {
    std::vector<Room> rooms = GetUnlockedRooms();
    std::erase_if(rooms, [this](const Room& room) {
        return room->SuppressUnlockCelebration || ActiveZidorRooms.At(room)->HasSeenRoomUnlockInterstitial;
    });
    return rooms;
}

void AdventurePoint::UpdateRoomSeenStates(const RoomRef& protoRoom, bool hasSeenRoomUnlockInterstitial,
                                          bool hasSeenRoomSelectRoomUnlock, bool hasSeenStarUpRoomUnlock,
                                          bool hasSeenCardSelectRoom) {
    ZidorRoom& room = *ActiveZidorRooms.At(protoRoom);
    room.HasSeenRoomUnlockInterstitial |= hasSeenRoomUnlockInterstitial;
    room.HasSeenRoomSelectRoomUnlock |= hasSeenRoomSelectRoomUnlock;
    room.HasSeenStarUpRoomUnlock |= hasSeenStarUpRoomUnlock;
    room.HasSeenCardSelectRoom |= hasSeenCardSelectRoom;
}

std::vector<Ref<ProtoZidorBetLevel>> AdventurePoint::GetUnlockedBetLevels(const Room& room) const {
    const auto context = New<ZidorBetLevelUnlockContext>(room, MetaSim());
    std::vector<Ref<ProtoZidorBetLevel>> levels;
    for (const ProtoRef<ProtoZidorBetLevel>& level : room->BetLevels)
        if (!level->UnlockRequirement || level->UnlockRequirement->CheckRequirements(context))
            levels.push_back(level.Proto());
    // The lowest level is available even to players who haven't unlocked any.
    if (levels.empty() && !room->BetLevels.empty()) levels.push_back(room->BetLevels.front().Proto());
    return levels;
}

int32_t AdventurePoint::GetBetAmount(int32_t betLevel, const Room& room) const {
    const auto levels = GetUnlockedBetLevels(room);
    return betLevel >= 0 && betLevel < std::ssize(levels) ? levels[static_cast<size_t>(betLevel)]->BetAmount : -1;
}

int32_t AdventurePoint::GetMaxBetAmount(const Room& room) const {
    const auto levels = GetUnlockedBetLevels(room);
    return levels.empty() ? -1 : levels.back()->BetAmount;
}

int32_t AdventurePoint::NumberOfAvailableMaxBets(int32_t numberOfCards) const {
    return NumberOfAvailableMaxBets(numberOfCards, *MetaSim()->Resources()->Chips());
}

int32_t AdventurePoint::NumberOfAvailableMaxBets(int32_t numberOfCards, const Resource& resource) const {
    const Ref<ProtoAdventurePoint> proto = Proto();
    if (proto->ProtoRooms.empty()) return 0;
    const int64_t price = int64_t{GetMaxBetAmount(proto->ProtoRooms.back().Proto())} * numberOfCards;
    return price <= 0 ? 0 : static_cast<int32_t>(resource.Current() / price);
}

int32_t AdventurePoint::MaxBetsOf(int32_t numberOfCards, const Ref<Resource>& resource) const {
    return resource ? NumberOfAvailableMaxBets(numberOfCards, *resource) : 0;
}
int32_t AdventurePoint::MaxBetsOfProto(int32_t numberOfCards, const Ref<ProtoResource>& resource) const {
    return resource ? MaxBetsOf(numberOfCards, MetaSim()->Resources()->Find(resource->ProtoID())) : 0;
}

int32_t AdventurePoint::GetNumberOfCardsSafe(int32_t numberOfCards, const Room& room) {
    for (const Ref<CardAmountOption>& option : room->CardAmountsAvailable)
        if (option->Amount == numberOfCards && option->UnlockRequirement &&
            option->UnlockRequirement->CheckRequirements(New<AdventurePointCardContext>(RefTo(this), option)))
            return numberOfCards;
    return 0;
}

int32_t AdventurePoint::GetHighestAffordableBetLevel(int32_t numberOfCards, const Room& room) {
    const int32_t cards = GetNumberOfCardsSafe(numberOfCards, room);
    if (cards <= 0) return 0;
    const auto levels = GetUnlockedBetLevels(room);
    for (size_t i = levels.size(); i-- > 1;)
        if (room->CostToPlay->CanPay(New<ZidorCostContext>(cards, levels[i], MetaSim())))
            return static_cast<int32_t>(i);
    return 0;
}

void AdventurePoint::AddAvailablePowerupsBundle(Array<ProtoRef<ProtoPowerup>> newPowerupBundle,
                                                const RoomRef& zidorRoom, int32_t numCards, bool isPremium,
                                                std::vector<Meta::SerializedCost> costs) {
    ActiveZidorRooms.At(zidorRoom)->RoomPowerups->AvailablePowerupBundles.push_back(
        {numCards, New<PowerupsBundle>(std::move(newPowerupBundle), isPremium, std::move(costs))});
}

void AdventurePoint::ClearPowerupsBundles(const RoomRef& zidorRoom, int32_t numCards) {
    ZidorRoomPowerups& powerups = *ActiveZidorRooms.At(zidorRoom)->RoomPowerups;
    powerups.RemovePowerupsBundles(numCards, zidorRoom->GetPowerupsSplitByCard(MetaSim()));
    powerups.TotalRollCounter = 0;
}

} // namespace Brackwen::Sim::Adventures
