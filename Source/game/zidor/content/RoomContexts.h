#pragma once
// The contexts for a room's prices, conditions and rewards outside of a round.
#include "game/MetaSimContext.h"
#include "game/zidor/content/BetContext.h"

namespace Brackwen::Sim::Adventures {
class AdventurePoint;
}

namespace Brackwen::Sim::Proto {

class CardAmountOption;
class ProtoScriptedZidorGame;
class ProtoZidorRoom;

// For the price of a round.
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
    void SetBetLevel(const Ref<ProtoZidorBetLevel>& betLevel); // while the player is choosing
    Ref<MetaSimulation> Sim() const override;

private:
    int32_t _cardAmount;
    Ref<ProtoZidorBetLevel> _betLevel;
    Ref<MetaSimulation> _sim;
};

// For the price of a bundle of powerups.
class PowerupRollCostContext : public SimContext<MetaSimulation> {
public:
    using SimContext::SimContext;
    static void Describe(DescriptionOf<PowerupRollCostContext>& type);

    int32_t NumRoundsPlayed = 0; // at the adventure point
    int32_t NumBundles = 0;      // how many the player has for the room
};

// For the conditions that unlock a room and its features.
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
    Ref<MetaSimulation> Sim() const override; // the adventure point's simulation

private:
    Ref<Adventures::AdventurePoint> _point;
};

class ICardAmountOptionUnlockContext : public ISimContext<MetaSimulation> {
public:
    static void Describe(DescriptionOf<ICardAmountOptionUnlockContext>& type);
    virtual Ref<Adventures::AdventurePoint> AdventurePoint() const = 0;
    virtual Ref<Proto::CardAmountOption> CardAmountOption() const = 0;
};

// For what a player gets after a round.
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
