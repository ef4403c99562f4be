#include "game/zidor/ZidorRoom.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/adventures/AdventurePoint.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Meta {

PowerupsBundle::PowerupsBundle(Array<ProtoRef<ProtoPowerup>> powerups, bool isPremium,
                               std::vector<SerializedCost> costs)
    : Powerups(std::move(powerups)), IsPremium(isPremium), Costs(std::move(costs)) {}
void PowerupsBundle::Describe(DescriptionOf<PowerupsBundle>& type) {
    using Self = PowerupsBundle;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, Powerups, IsPremium, Costs)
}

void ZidorRoomPowerups::Describe(DescriptionOf<ZidorRoomPowerups>& type) {
    using Self = ZidorRoomPowerups;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, AvailablePowerupBundles, StandardRollsIndex, PremiumRollsIndex, TotalRollCounter)
    QZ_EACH(QZ_METHOD, HasPowerupsBundle, GetPowerupsBundles)
}

// A bundle becomes unusable if one of its powerups is removed from the content.
static bool IsUsable(const PowerupsBundle& bundle) {
    return std::ranges::all_of(bundle.Powerups, [](const auto& powerup) { return static_cast<bool>(powerup); });
}

std::vector<Ref<PowerupsBundle>> ZidorRoomPowerups::GetPowerupsBundles(int32_t numCards, bool isSplit) const {
    std::vector<Ref<PowerupsBundle>> bundles;
    for (const auto& [cards, bundle] : AvailablePowerupBundles)
        if ((!isSplit || cards == numCards) && IsUsable(*bundle)) bundles.push_back(bundle);
    return bundles;
}

void ZidorRoomPowerups::RemovePowerupsBundles(int32_t numCards, bool isSplit) {
    std::erase_if(AvailablePowerupBundles,
                  [&](const auto& bundle) { return !isSplit || std::get<0>(bundle) == numCards; });
}

ZidorRoom::ZidorRoom() : RoomPowerups(New<ZidorRoomPowerups>()) {}
void ZidorRoom::Describe(DescriptionOf<ZidorRoom>& type) {
    using Self = ZidorRoom;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, RoomPowerups, HasSeenRoomUnlockInterstitial, HasSeenRoomSelectRoomUnlock,
            HasSeenStarUpRoomUnlock, HasSeenCardSelectRoom)
}

Ref<Adventures::AdventurePoint> FindAdventurePointOf(const MetaSimulation& sim, const ProtoRef<ProtoZidorRoom>& room) {
    const Ref<Adventures::AdventurePoint> last = sim.LastAdventurePointPlayed();
    if (last && last->ActiveZidorRooms.Contains(room)) return last;
    const auto points = sim.AdventureManager()->GetAdventurePoints(room);
    return points.empty() ? nullptr : points[0];
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(SeenRoomUnlockCmd, "meta_sim_commands.seen_room_unlock", ZidorRoom, AdventurePointRef,
           HasSeenRoomUnlockInterstitial, HasSeenRoomSelectRoomUnlock, HasSeenStarUpRoomUnlock, HasSeenCardSelectRoom)
void SeenRoomUnlockCmd::ResolveSimInstances(Simulation& sim) { AdventurePointRef.RequireResolve(sim); }
void SeenRoomUnlockCmd::Apply(MetaSimulation&) const {
    AdventurePointRef.Instance()->UpdateRoomSeenStates(ZidorRoom, HasSeenRoomUnlockInterstitial,
                                                       HasSeenRoomSelectRoomUnlock, HasSeenStarUpRoomUnlock,
                                                       HasSeenCardSelectRoom);
}

} // namespace Brackwen::Sim::Meta::Commands
