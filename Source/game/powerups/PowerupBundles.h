#pragma once
// Before a round, players roll bundles of powerups for the room that they are going to play in: one powerup from each
// of the room's tables. The room keeps the bundles (ZidorRoom.h) until the round begins. PowerupRolls.h has the room's
// content.
//
//     auto roll = New<RollPowerupBundleCmd>();
//     roll->ZidorRoomProtoRef = room;
//     roll->AdventurePointRef = point;
//     roll->NumCards = 2;
//     co_await dispatcher.CheckAndDispatchAsync(roll);
#include "game/adventures/AdventurePoint.h"
#include "game/commands/SimCommand.h"
#include "game/zidor/content/PowerupRolls.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Proto {

// Rolls that belong to no room.
class ProtoPrebingoPowerupRoll final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoPrebingoPowerupRoll>& type);

    Array<Ref<BundleRollTables>> PowerupRollsAvailable;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// The player got a powerup in a bundle. For quests.
struct PowerupDrawQuest {
    bool IsPremium = false;
    Ref<ProtoPowerup> PowerUp;
    Ref<ProtoZidorRoom> ZidorRoom;
    Ref<ProtoAdventurePoint> AdventurePoint;
    static void Describe(DescriptionOf<PowerupDrawQuest>& type);
};

std::vector<SerializedCost> Serialize(const std::vector<SpendableAndAmount>& costs); // only those in resources

// Gives back what the player has paid for a round in this room, or for its powerups.
void RefundRound(MetaSimulation& sim, const ProtoRef<ProtoZidorRoom>& room, const std::vector<SerializedCost>& costs);

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class RollPowerupBundleCmd;

// The number of bundles on which the price of the next one depends: those that wait for the round. It's at least 1
// while an earlier round may still give back the bundles that it took. Otherwise, players who never reach their rounds
// could roll for free each time.
int32_t CountBundles(const Adventures::AdventurePoint& point, const ProtoRef<ProtoZidorRoom>& room, int32_t numCards);

// The prices in the room's content see it as a PowerupRollCostContext.
class RollPowerupBundleContext final : public PowerupRollCostContext, public ICostAwareContext {
public:
    RollPowerupBundleContext(Ref<MetaSimulation> sim, const RollPowerupBundleCmd& command);
    static void Describe(DescriptionOf<RollPowerupBundleContext>& type);
    void SetSpentCosts(const std::vector<SpendableAndAmount>& costs) override { SpentCosts = costs; }

    const Ref<RollPowerupBundleCmd> Command;
    std::vector<SpendableAndAmount> SpentCosts;
};

class RollPowerupBundleCmd : public ContextualMetaCommand<RollPowerupBundleContext> {
public:
    using RollTables = ProtoRandomTable<PowerupRollContext, PowerupBundlePowerupEntry>;

    static void Describe(DescriptionOf<RollPowerupBundleCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { AdventurePointRef.RequireResolve(sim); }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;

    bool IsPremium = false;
    int32_t NumCards = 0;
    ProtoRef<ProtoZidorRoom> ZidorRoomProtoRef;
    SimInstanceRef<Adventures::AdventurePoint> AdventurePointRef;

protected:
    virtual ProtoRef<ProtoPowerup> Draw(const RollTables& table, size_t place,
                                        const Ref<PowerupRollContext>& context) const;

private:
    const Array<Ref<BundleRollTables>>& Schedule() const;
};

// Rolls a bundle whose first powerups are chosen by the tester.
class DEBUG_CheatRollPowerupBundleCmd final : public RollPowerupBundleCmd {
public:
    static void Describe(DescriptionOf<DEBUG_CheatRollPowerupBundleCmd>& type);

    std::vector<ProtoRef<ProtoPowerup>> SelectedPowerups;

protected:
    ProtoRef<ProtoPowerup> Draw(const RollTables& table, size_t place,
                                const Ref<PowerupRollContext>& context) const override;
};

// The round has begun, with or without one of the bundles. Paying for it has already taken them all. Any bundles that
// are still there wait for another round, so the command is refused: players who could throw them away could roll for
// free again and again.
class ClearPowerupBundleCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ClearPowerupBundleCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { AdventurePoint.RequireResolve(sim); }
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    SimInstanceRef<Adventures::AdventurePoint> AdventurePoint;
    ProtoRef<ProtoZidorRoom> ZidorRoom;
    int32_t NumCards = 0;
};

// The player left the screen for rolling. Telemetry counts what follows as another flow.
class PlayerClosedPowerupRollCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<PlayerClosedPowerupRollCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
