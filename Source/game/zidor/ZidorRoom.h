#pragma once
// The player's state of a room at an adventure point: the powerup bundles, and the announcements already seen.
#include "content/ProtoRef.h"
#include "game/commands/SimCommand.h"
#include "game/resources/ResourceAndAmount.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Adventures {
class AdventurePoint;
}
namespace Brackwen::Sim::Proto {
class ProtoPowerup;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Powerups that were rolled together. One round uses them up.
class PowerupsBundle final : public Object {
public:
    explicit PowerupsBundle(Array<ProtoRef<ProtoPowerup>> powerups = {}, bool isPremium = false,
                            std::vector<SerializedCost> costs = {});
    static void Describe(DescriptionOf<PowerupsBundle>& type);

    Array<ProtoRef<ProtoPowerup>> Powerups;
    bool IsPremium;
    std::vector<SerializedCost> Costs; // the price that the player paid, in case of a refund
};

// The player's bundles for a room. If `isSplit` is true, the functions only consider bundles that were rolled for
// `numCards` cards.
class ZidorRoomPowerups final : public Object {
public:
    static void Describe(DescriptionOf<ZidorRoomPowerups>& type);

    std::vector<Ref<PowerupsBundle>> GetPowerupsBundles(int32_t numCards, bool isSplit) const;
    bool HasPowerupsBundle(int32_t numCards, bool isSplit) const {
        return !GetPowerupsBundles(numCards, isSplit).empty();
    }
    void RemovePowerupsBundles(int32_t numCards, bool isSplit);

    std::vector<std::tuple<int32_t, Ref<PowerupsBundle>>> AvailablePowerupBundles; // each with its number of cards
    int32_t StandardRollsIndex = 0, PremiumRollsIndex = 0;                         // which tables the next roll uses
    int32_t TotalRollCounter = 0; // rolls since the bundles were last cleared
};

class ZidorRoom final : public Object {
public:
    ZidorRoom();
    static void Describe(DescriptionOf<ZidorRoom>& type);

    Ref<ZidorRoomPowerups> RoomPowerups;
    bool HasSeenRoomUnlockInterstitial = false;
    bool HasSeenRoomSelectRoomUnlock = false;
    bool HasSeenStarUpRoomUnlock = false;
    bool HasSeenCardSelectRoom = false;
};

// Returns an adventure point that has the room, preferably the one where the player last played. Null if no adventure
// point currently has the room.
Ref<Adventures::AdventurePoint> FindAdventurePointOf(const MetaSimulation& sim, const ProtoRef<ProtoZidorRoom>& room);

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class SeenRoomUnlockCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SeenRoomUnlockCmd>& type);
    void ResolveSimInstances(Simulation& sim) override;
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoZidorRoom> ZidorRoom;
    SimInstanceRef<Adventures::AdventurePoint> AdventurePointRef;
    bool HasSeenRoomUnlockInterstitial = false;
    bool HasSeenRoomSelectRoomUnlock = false;
    bool HasSeenStarUpRoomUnlock = false;
    bool HasSeenCardSelectRoom = false;
};

} // namespace Brackwen::Sim::Meta::Commands
