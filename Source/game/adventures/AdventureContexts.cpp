#include "game/adventures/AdventureContexts.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

AdventureContext::AdventureContext(Ref<Adventures::Adventure> adventure) : Adventure(std::move(adventure)) {}
AdventureContext::~AdventureContext() = default;
Ref<MetaSimulation> AdventureContext::Sim() const { return Adventure ? Adventure->MetaSim() : nullptr; }
Ref<IRandomNumberGenerator> AdventureContext::Random() const { return Adventure ? Adventure->Random() : nullptr; }
void AdventureContext::Describe(DescriptionOf<AdventureContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>().Implements<ILootTableContext>();
    type.Field("Adventure", &AdventureContext::Adventure);
}

AdventurePointContext::AdventurePointContext(Ref<Adventures::AdventurePoint> point) : Point(std::move(point)) {}
AdventurePointContext::~AdventurePointContext() = default;
Ref<MetaSimulation> AdventurePointContext::Sim() const { return Point ? Point->MetaSim() : nullptr; }
void AdventurePointContext::Describe(DescriptionOf<AdventurePointContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>();
    type.Field("Point", &AdventurePointContext::Point);
}

AdventurePointLootContext::AdventurePointLootContext(Ref<Adventures::AdventurePoint> point)
    : Point(std::move(point)),
      IsFirstCompletion(Point->MetaSim()->AdventureManager()->AdventurePointCompletionCount(Point->Proto()) == 0) {}
AdventurePointLootContext::~AdventurePointLootContext() = default;
Ref<MetaSimulation> AdventurePointLootContext::Sim() const { return Point->MetaSim(); }
Ref<IRandomNumberGenerator> AdventurePointLootContext::Random() const { return Point->Adventure()->Random(); }
void AdventurePointLootContext::Describe(DescriptionOf<AdventurePointLootContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>().Implements<ILootTableContext>();
    type.Field("Point", &AdventurePointLootContext::Point);
    type.Field("IsFirstCompletion", &AdventurePointLootContext::IsFirstCompletion);
}

AdventurePointCardContext::AdventurePointCardContext(Ref<Adventures::AdventurePoint> point,
                                                     Ref<Proto::CardAmountOption> option)
    : _point(std::move(point)), _option(std::move(option)) {}
AdventurePointCardContext::~AdventurePointCardContext() = default;
Ref<MetaSimulation> AdventurePointCardContext::Sim() const { return _point ? _point->MetaSim() : nullptr; }
Ref<Adventures::AdventurePoint> AdventurePointCardContext::AdventurePoint() const { return _point; }
Ref<Proto::CardAmountOption> AdventurePointCardContext::CardAmountOption() const { return _option; }
void AdventurePointCardContext::Describe(DescriptionOf<AdventurePointCardContext>& type) {
    type.Implements<ICardAmountOptionUnlockContext>();
}

} // namespace Brackwen::Sim::Proto
