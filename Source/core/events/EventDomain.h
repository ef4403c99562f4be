#pragma once
// A named event channel. Code can publish and subscribe on it without being passed a dispatcher. Each thread has its
// own dispatchers for a domain, so an event only reaches subscribers on the thread that published it.
//
//     PublishGlobal(SimEventDomains::Meta(), LevelUpEvent{5});
//     {
//         auto section = SimEventDomains::Meta()->StartQuarantinedSection();     // uses a new, separate dispatcher
//         …
//     }
//
// A section is bound to its thread and mustn't span a co_await. While the coroutine is suspended, other work on the
// thread would use the section's dispatcher, and the coroutine might resume on another thread.
#include "core/events/DirectEventDispatcher.h"

#include <memory>

namespace Qz::Core {

class EventDomain final : public Object {
    struct Local;

public:
    explicit EventDomain(std::string debugTag = {}) : _debugTag(std::move(debugTag)) {}

    // Return the dispatchers of the calling thread. Dispatcher() returns the active dispatcher, which is used to
    // publish and subscribe. Dispatchers() returns all of them: first the active one, then those replaced by open
    // sections, most recent first.
    Ref<DirectEventDispatcher> Dispatcher();
    std::vector<Ref<DirectEventDispatcher>> Dispatchers();
    void RemoveAllSubscriptions();

    // Replaces the active dispatcher, and returns the old one. If `newDispatcher` is null, a new dispatcher is created.
    Ref<DirectEventDispatcher> ReplaceCurrentDispatcher(Ref<DirectEventDispatcher> newDispatcher);

    // Keeps another dispatcher active until the section ends. The end of a section also ends the sections started
    // inside it.
    class [[nodiscard]] QuarantineSection {
    public:
        QuarantineSection() = default;
        QuarantineSection(QuarantineSection&& other) noexcept = default;
        QuarantineSection& operator=(QuarantineSection&& other) noexcept;
        ~QuarantineSection() { Dispose(); }
        void Dispose() noexcept;

    private:
        friend class EventDomain;
        std::weak_ptr<Local> _local;
        uint64_t _id = 0;
    };
    QuarantineSection StartQuarantinedSection(Ref<DirectEventDispatcher> dispatcherToActivate = {});

    std::string ToString() const override;

private:
    const std::shared_ptr<Local>& OfThisThread();

    std::string _debugTag;
};

} // namespace Qz::Core
