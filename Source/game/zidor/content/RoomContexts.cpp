#include "game/zidor/content/RoomContexts.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

void IZidorCostContext::Describe(DescriptionOf<IZidorCostContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>().Property("CardAmount", &IZidorCostContext::CardAmount);
    type.Property("BetLevel", &IZidorCostContext::BetLevel);
}

ZidorCostContext::ZidorCostContext(int32_t cardAmount, Ref<ProtoZidorBetLevel> betLevel, Ref<MetaSimulation> sim)
    : _cardAmount(cardAmount), _betLevel(std::move(betLevel)), _sim(std::move(sim)) {}
ZidorCostContext::~ZidorCostContext() = default;
Ref<ProtoZidorBetLevel> ZidorCostContext::BetLevel() const { return _betLevel; }
void ZidorCostContext::SetBetLevel(const Ref<ProtoZidorBetLevel>& betLevel) { _betLevel = betLevel; }
Ref<MetaSimulation> ZidorCostContext::Sim() const { return _sim; }
void ZidorCostContext::Describe(DescriptionOf<ZidorCostContext>& type) { type.Implements<IZidorCostContext>(); }

void PowerupRollCostContext::Describe(DescriptionOf<PowerupRollCostContext>& type) {
    type.Base<SimContext<MetaSimulation>>();
    type.Field("NumRoundsPlayed", &PowerupRollCostContext::NumRoundsPlayed);
    type.Field("NumBundles", &PowerupRollCostContext::NumBundles);
}

void IZidorRoomFeatureUnlockContext::Describe(DescriptionOf<IZidorRoomFeatureUnlockContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>();
    type.Property("AdventurePoint", &IZidorRoomFeatureUnlockContext::AdventurePoint);
}

UnlockableRoomContext::UnlockableRoomContext(Ref<Adventures::AdventurePoint> point) : _point(std::move(point)) {}
UnlockableRoomContext::~UnlockableRoomContext() = default;
Ref<Adventures::AdventurePoint> UnlockableRoomContext::AdventurePoint() const { return _point; }
Ref<MetaSimulation> UnlockableRoomContext::Sim() const { return _point ? _point->MetaSim() : nullptr; }
void UnlockableRoomContext::Describe(DescriptionOf<UnlockableRoomContext>& type) {
    type.Implements<IZidorRoomFeatureUnlockContext>();
}

void ICardAmountOptionUnlockContext::Describe(DescriptionOf<ICardAmountOptionUnlockContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>();
    type.Property("AdventurePoint", &ICardAmountOptionUnlockContext::AdventurePoint);
    type.Property("CardAmountOption", &ICardAmountOptionUnlockContext::CardAmountOption);
}

void IMetaSimZidorGameResultContext::Describe(DescriptionOf<IMetaSimZidorGameResultContext>& type) {
    using Result = IMetaSimZidorGameResultContext;
    type.Implements<IBetContext>().Implements<ISimContext<MetaSimulation>>();
    type.Property("ZidorRoom", &Result::ZidorRoom);
    type.Property("NumBingosCalled", &Result::NumBingosCalled);
    type.Property("NumberOfDaubs", &Result::NumberOfDaubs);
}
void IScriptedZidorGameResultContext::Describe(DescriptionOf<IScriptedZidorGameResultContext>& type) {
    type.Implements<IMetaSimZidorGameResultContext>();
    type.Property("ScriptedGame", &IScriptedZidorGameResultContext::ScriptedGame);
}

} // namespace Brackwen::Sim::Proto
