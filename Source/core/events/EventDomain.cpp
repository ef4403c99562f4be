#include "core/events/EventDomain.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ranges>
#include <thread>

namespace Qz::Core {

// The state of one domain on one thread.
struct EventDomain::Local {
    struct Level {
        Ref<DirectEventDispatcher> dispatcher;
        uint64_t section; // the id of the section that added the level; 0 for the first level
    };

    WeakRef<EventDomain> domain;
    std::thread::id thread = std::this_thread::get_id();
    std::vector<Level> levels = {{New<DirectEventDispatcher>(), 0}}; // the last one is active
    uint64_t sections = 0;                                           // the number of sections started so far
};

const std::shared_ptr<EventDomain::Local>& EventDomain::OfThisThread() {
    // There are few domains, so a list is sufficient. It is deleted when the thread ends. If an object that is
    // destroyed later, such as a static one, needs the list again, a new list is created and never deleted.
    using Locals = std::vector<std::shared_ptr<Local>>;
    static thread_local Locals* sLocals = nullptr;
    static thread_local struct End {
        ~End() {
            while (const Locals* ended = std::exchange(sLocals, nullptr)) delete ended;
        }
    } sEnd;
    if (!sLocals) sLocals = new Locals;
    const WeakRef<EventDomain> self = WeakTo(this);
    const auto known = std::ranges::find_if(*sLocals, [&](const auto& local) { return local->domain == self; });
    if (known != sLocals->end()) return *known;
    std::erase_if(*sLocals, [](const auto& local) { return !local->domain.IsAlive(); });
    return sLocals->emplace_back(std::make_shared<Local>(Local{self}));
}

Ref<DirectEventDispatcher> EventDomain::Dispatcher() { return OfThisThread()->levels.back().dispatcher; }

std::vector<Ref<DirectEventDispatcher>> EventDomain::Dispatchers() {
    std::vector<Ref<DirectEventDispatcher>> dispatchers;
    for (const Local::Level& level : OfThisThread()->levels | std::views::reverse)
        dispatchers.push_back(level.dispatcher);
    return dispatchers;
}

void EventDomain::RemoveAllSubscriptions() {
    for (const Ref<DirectEventDispatcher>& dispatcher : Dispatchers()) dispatcher->RemoveAllSubscriptions();
}

Ref<DirectEventDispatcher> EventDomain::ReplaceCurrentDispatcher(Ref<DirectEventDispatcher> newDispatcher) {
    if (!newDispatcher) newDispatcher = New<DirectEventDispatcher>();
    return std::exchange(OfThisThread()->levels.back().dispatcher, std::move(newDispatcher));
}

EventDomain::QuarantineSection EventDomain::StartQuarantinedSection(Ref<DirectEventDispatcher> dispatcherToActivate) {
    if (!dispatcherToActivate) dispatcherToActivate = New<DirectEventDispatcher>();
    const std::shared_ptr<Local>& local = OfThisThread();
    QuarantineSection section;
    section._local = local;
    section._id = ++local->sections;
    local->levels.push_back({std::move(dispatcherToActivate), section._id});
    return section;
}

EventDomain::QuarantineSection& EventDomain::QuarantineSection::operator=(QuarantineSection&& other) noexcept {
    if (this == &other) return *this;
    Dispose();
    _local = std::move(other._local);
    _id = other._id;
    return *this;
}

void EventDomain::QuarantineSection::Dispose() noexcept {
    const std::shared_ptr<Local> local = std::exchange(_local, {}).lock();
    if (!local) return;
    if (local->thread != std::this_thread::get_id()) {
        std::fputs("A quarantined section of an event domain ended on another thread than it began on.\n", stderr);
        std::abort();
    }
    auto& levels = local->levels;
    const auto own = std::ranges::find(levels, _id, &Local::Level::section);
    const std::vector<Local::Level> ended(std::move_iterator(own), std::move_iterator(levels.end())); // destroyed last
    levels.erase(own, levels.end());
}

std::string EventDomain::ToString() const {
    return _debugTag.empty() ? Object::ToString() : Object::ToString() + '(' + _debugTag + ')';
}

} // namespace Qz::Core
