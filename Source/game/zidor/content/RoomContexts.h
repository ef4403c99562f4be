#pragma once
// The contexts for a room's prices, requirements and rewards outside a round.
#include "game/MetaSimContext.h"
#include "game/zidor/content/BetContext.h"

namespace Brackwen::Sim::Adventures {
class AdventurePoint;
}

namespace Brackwen::Sim::Proto {

class CardAmountOption;
class ProtoScriptedZidorGame;
class ProtoZidorRoom;

// The context for the price of a round.
class IZidorCostContext : public ISimContext<MetaSimulation> {
public:
    static void Describe(DescriptionOf<IZidorCostContext>& type);
    virtual int32_t CardAmount() const = 0;
    virtual Ref<ProtoZidorBetLevel> BetLevel() const = 0;
};

class ZidorCostContext final : public Object, public IZidorCostContext {
public:
    ZidorCostContext(int32_t cardAmount, Ref<ProtoZidorBetLevel> betLevel, Ref<MetaSimulation> sim);
    ~ZidorCostContext() override;
    static void Describe(DescriptionOf<ZidorCostContext>& type);

    int32_t CardAmount() const override { return _cardAmount; }
    Ref<ProtoZidorBetLevel> BetLevel() const override;
    void SetBetLevel(const Ref<ProtoZidorBetLevel>& betLevel); // called when the player chooses another bet
    Ref<MetaSimulation> Sim() const override;

private:
    int32_t _cardAmount;
    Ref<ProtoZidorBetLevel> _betLevel;
    Ref<MetaSimulation> _sim;
};

// The context for the price of a powerup bundle.
class PowerupRollCostContext : public SimContext<MetaSimulation> {
public:
    using SimContext::SimContext;
    static void Describe(DescriptionOf<PowerupRollCostContext>& type);

    int32_t NumRoundsPlayed = 0; // rounds played at the adventure point
    int32_t NumBundles = 0;      // bundles that the player has for the room
};

// The context for the requirements that unlock a room and its features.
class IZidorRoomFeatureUnlockContext : public ISimContext<MetaSimulation> {
public:
    static void Describe(DescriptionOf<IZidorRoomFeatureUnlockContext>& type);
    virtual Ref<Adventures::AdventurePoint> AdventurePoint() const = 0;
};

class UnlockableRoomContext final : public Object, public IZidorRoomFeatureUnlockContext {
public:
    explicit UnlockableRoomContext(Ref<Adventures::AdventurePoint> point = {});
    ~UnlockableRoomContext() override;
    static void Describe(DescriptionOf<UnlockableRoomContext>& type);

    Ref<Adventures::AdventurePoint> AdventurePoint() const override;
    Ref<MetaSimulation> Sim() const override; // null without an adventure point

private:
    Ref<Adventures::AdventurePoint> _point;
};

class ICardAmountOptionUnlockContext : public ISimContext<MetaSimulation> {
public:
    static void Describe(DescriptionOf<ICardAmountOptionUnlockContext>& type);
    virtual Ref<Adventures::AdventurePoint> AdventurePoint() const = 0;
    virtual Ref<Proto::CardAmountOption> CardAmountOption() const = 0;
};

// The context for the player's rewards after a round.
class IMetaSimZidorGameResultContext : public IBetContext, public ISimContext<MetaSimulation> {
public:
    static void Describe(DescriptionOf<IMetaSimZidorGameResultContext>& type);
    virtual Ref<ProtoZidorRoom> ZidorRoom() const = 0;
    virtual int32_t NumBingosCalled() const = 0;
    virtual int32_t NumberOfDaubs() const = 0;
};

class IScriptedZidorGameResultContext : public IMetaSimZidorGameResultContext {
public:
    static void Describe(DescriptionOf<IScriptedZidorGameResultContext>& type);
    virtual Ref<ProtoScriptedZidorGame> ScriptedGame() const = 0;
};

} // namespace Brackwen::Sim::Proto
