#pragma once
// Contexts for evaluating the requirements and rewards of adventures in the content.
//
//     proto->UnlockRequirements->CheckRequirements(New<AdventureContext>(adventure))
//     "unlock_requirements": {"exp": "Adventure.IsPointCompleted(@p{adventure_points.london})"}
#include "game/MetaSimContext.h"
#include "game/loot/LootContexts.h"
#include "game/zidor/content/RoomContexts.h"

namespace Brackwen::Sim::Adventures {
class Adventure;
class AdventurePoint;
} // namespace Brackwen::Sim::Adventures

namespace Brackwen::Sim::Proto {

// Uses the adventure's own random number generator.
class AdventureContext final : public Object, public ISimContext<MetaSimulation>, public ILootTableContext {
public:
    explicit AdventureContext(Ref<Adventures::Adventure> adventure = {});
    ~AdventureContext() override;
    static void Describe(DescriptionOf<AdventureContext>& type);

    // Both functions return null if there is no adventure.
    Ref<MetaSimulation> Sim() const override;
    Ref<IRandomNumberGenerator> Random() const override;

    const Ref<Adventures::Adventure> Adventure;
};

class AdventurePointContext final : public Object, public ISimContext<MetaSimulation> {
public:
    explicit AdventurePointContext(Ref<Adventures::AdventurePoint> point = {});
    ~AdventurePointContext() override;
    static void Describe(DescriptionOf<AdventurePointContext>& type);

    Ref<MetaSimulation> Sim() const override;

    const Ref<Adventures::AdventurePoint> Point;
};

// The context for the rewards of a completed adventure point.
class AdventurePointLootContext final : public Object, public ISimContext<MetaSimulation>, public ILootTableContext {
public:
    explicit AdventurePointLootContext(Ref<Adventures::AdventurePoint> point);
    ~AdventurePointLootContext() override;
    static void Describe(DescriptionOf<AdventurePointLootContext>& type);

    Ref<MetaSimulation> Sim() const override;
    Ref<IRandomNumberGenerator> Random() const override; // the adventure's generator

    const Ref<Adventures::AdventurePoint> Point;
    const bool IsFirstCompletion; // true if the player hasn't completed this point before, in any adventure
};

// The context for the requirements of playing with a certain number of cards at an adventure point.
class AdventurePointCardContext final : public Object, public ICardAmountOptionUnlockContext {
public:
    AdventurePointCardContext(Ref<Adventures::AdventurePoint> point, Ref<Proto::CardAmountOption> option);
    ~AdventurePointCardContext() override;
    static void Describe(DescriptionOf<AdventurePointCardContext>& type);

    Ref<MetaSimulation> Sim() const override;
    Ref<Adventures::AdventurePoint> AdventurePoint() const override;
    Ref<Proto::CardAmountOption> CardAmountOption() const override;

private:
    Ref<Adventures::AdventurePoint> _point;
    Ref<Proto::CardAmountOption> _option;
};

} // namespace Brackwen::Sim::Proto
