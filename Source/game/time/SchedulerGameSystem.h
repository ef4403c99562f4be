#pragma once
// Schedules commands and timers for a certain moment of stable time. A timer calls an object in one of the player's
// documents. The schedule is saved with the player.
//
//     const ScheduledID id = scheduler->ScheduleCommand(tomorrow, New<NewDayStartedCmd>());
//     scheduler->ScheduleTimer(later, PersistencyRef<IGameTimerCallbackHandler>(MetaSimulation::PID(), quest));
//     scheduler->Unschedule(id);
//     construct->AddTimeAwareSystem(scheduler);                // stable time stops at each scheduled moment
//
// Items run in chronological order, and items for the same moment run in the order in which they were scheduled. The
// moment must be later than the current stable time.
#include "content/Names.h"
#include "simulation/commands/CommandHandlerRegistry.h"
#include "simulation/persistency/CachedPersistencyItem.h"
#include "simulation/persistency/PersistencyRef.h"
#include "simulation/time/ISynchronizedGameSystem.h"

namespace Brackwen::Sim {

class SchedulerGameSystem;

struct ScheduledID {
    DateTime DueTime;
    int32_t DuplicateIndex = 0; // distinguishes items for the same moment

    auto operator<=>(const ScheduledID&) const = default;
    static void Describe(DescriptionOf<ScheduledID>& type);
};

class IGameTimerCallbackHandler {
public:
    virtual ~IGameTimerCallbackHandler() = default;
    // Called while stable time moves from `start` to `target`.
    virtual void OnDueTimer(SchedulerGameSystem& scheduler, const ScheduledID& id, DateTime start, DateTime target) = 0;
};
using TimerRef = PersistencyRef<IGameTimerCallbackHandler>;

struct ScheduledItem {
    ScheduledID ID;
    Ref<ISimCommand> Command; // null for a timer
    TimerRef Timer;

    static void Describe(DescriptionOf<ScheduledItem>& type);
};

class ScheduledItemCollection final : public Object {
public:
    static const DeferredSim::PersistenceID& PID(); // "scheduled_items"
    static void Describe(DescriptionOf<ScheduledItemCollection>& type);

    std::vector<ScheduledItem> Items; // sorted by id
};

class SchedulerGameSystem final : public Object, public ISynchronizedGameSystem, public ITimeAwareSystem {
public:
    SchedulerGameSystem(const Ref<IPersistencyStore>& store, Ref<CommandHandlerRegistry> handlerRegistry);

    ScheduledID ScheduleCommand(DateTime dueTime, const Ref<ISimCommand>& command) {
        return Insert({{dueTime}, command, {}});
    }
    ScheduledID ScheduleTimer(DateTime dueTime, const TimerRef& timer) { return Insert({{dueTime}, nullptr, timer}); }
    bool Unschedule(const ScheduledID& id); // returns false if the item isn't scheduled

    const Type& SystemType() const override { return TypeOf<SchedulerGameSystem>(); }
    void RegisterArchivers(ArchiverRegistry& archiverRegistry) override;
    void OnNewGameState(const NewGameOptions& options) override;
    VersioningResult Version() override;
    void OnStableTimeChanged(DateTime oldTime, DateTime newTime, DateTime targetTime) override;
    DateTime DetermineNextUpdateTime(DateTime targetTime) override;

private:
    ScheduledID Insert(ScheduledItem item);
    void Fire(const ScheduledItem& item, DateTime start, DateTime target);

    Ref<CommandHandlerRegistry> _handlerRegistry;
    Ref<CachedPersistencyItem<ScheduledItemCollection>> _scheduled;
};

} // namespace Brackwen::Sim
