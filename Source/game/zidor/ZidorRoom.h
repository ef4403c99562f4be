#pragma once
// The player's own state of a room at one adventure point: the bundles of powerups, and the announcements that the
// player has seen.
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
    std::vector<SerializedCost> Costs; // what the player has paid, for a refund
};

// The player's bundles for a room. With `isSplit`, the functions only see those that were rolled for `numCards` cards.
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
    int32_t TotalRollCounter = 0; // since the bundles were last cleared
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

// The adventure point where the player played last, if it has the room, or else any point that has it. Null if none has
// it now.
Ref<Adventures::AdventurePoint> FindPointOf(const MetaSimulation& sim, const ProtoRef<ProtoZidorRoom>& room);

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
