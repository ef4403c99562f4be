#include "game/time/SchedulerGameSystem.h"

#include "serialization/Markup.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/DefaultArchiver.h"

namespace Brackwen::Sim {

QZ_SERIALIZED_RECORD(ScheduledID, DueTime, DuplicateIndex)
QZ_SERIALIZED_RECORD(ScheduledItem, ID, Command, Timer)

const DeferredSim::PersistenceID& ScheduledItemCollection::PID() {
    static const DeferredSim::PersistenceID sPID("scheduled_items");
    return sPID;
}

void ScheduledItemCollection::Describe(DescriptionOf<ScheduledItemCollection>& type) {
    using Self = ScheduledItemCollection;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, Items)
}

SchedulerGameSystem::SchedulerGameSystem(const Ref<IPersistencyStore>& store,
                                         Ref<CommandHandlerRegistry> handlerRegistry)
    : _handlerRegistry(std::move(handlerRegistry)),
      _scheduled(New<CachedPersistencyItem<ScheduledItemCollection>>(store, ScheduledItemCollection::PID())) {}

void SchedulerGameSystem::RegisterArchivers(ArchiverRegistry& archiverRegistry) {
    archiverRegistry.Register<ScheduledItemCollection>(New<DefaultArchiver<ScheduledItemCollection>>());
}

void SchedulerGameSystem::OnNewGameState(const NewGameOptions&) {
    _scheduled->Save(New<ScheduledItemCollection>(), PersistenceFlags::None);
}

VersioningResult SchedulerGameSystem::Version() {
    if (!_scheduled->PersistencyStore()->Contains(ScheduledItemCollection::PID())) OnNewGameState({});
    return VersioningResult::Completed;
}

ScheduledID SchedulerGameSystem::Insert(ScheduledItem item) {
    std::vector<ScheduledItem>& items = _scheduled->Load()->Items;
    const auto later =
        std::ranges::find_if(items, [&](const ScheduledItem& other) { return other.ID.DueTime > item.ID.DueTime; });
    if (later != items.begin() && std::prev(later)->ID.DueTime == item.ID.DueTime)
        item.ID.DuplicateIndex = std::prev(later)->ID.DuplicateIndex + 1;
    return items.insert(later, std::move(item))->ID;
}

bool SchedulerGameSystem::Unschedule(const ScheduledID& id) {
    return std::erase_if(_scheduled->Load()->Items, [&](const ScheduledItem& item) { return item.ID == id; }) > 0;
}

DateTime SchedulerGameSystem::DetermineNextUpdateTime(DateTime targetTime) {
    const std::vector<ScheduledItem>& items = _scheduled->Load(PersistentLoadOp::ReadOnly)->Items;
    return items.empty() ? targetTime : items.front().ID.DueTime;
}

// Each item is removed from the schedule before it runs, so that stable time continues even if the item fails, and so
// that the item can schedule others.
void SchedulerGameSystem::OnStableTimeChanged(DateTime oldTime, DateTime newTime, DateTime targetTime) {
    if (DetermineNextUpdateTime(DateTime::MaxValue) > newTime) return;
    const Ref<ScheduledItemCollection> scheduled = _scheduled->Load();
    while (!scheduled->Items.empty() && scheduled->Items.front().ID.DueTime <= newTime) {
        const ScheduledItem item = std::move(scheduled->Items.front());
        scheduled->Items.erase(scheduled->Items.begin());
        Fire(item, oldTime, targetTime);
    }
}

void SchedulerGameSystem::Fire(const ScheduledItem& item, DateTime start, DateTime target) {
    if (!item.Command) {
        const auto handler = item.Timer.GetTarget(PersistentLoadOp::Writable);
        if (handler) handler->OnDueTimer(*this, item.ID, start, target);
    } else if (const Ref<ICommandHandler> handler = _handlerRegistry->TryGetHandler(*item.Command)) {
        handler->Handle(*item.Command);
    }
}

} // namespace Brackwen::Sim
