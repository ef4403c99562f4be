#pragma once
// A named channel of events that code reaches without holding a dispatcher. Every thread has dispatchers of its own for
// it: what is published on one thread reaches only those who subscribed on the same.
//
//     PublishGlobal(SimEventDomains::Meta(), LevelUpEvent{5});
//     {
//         auto section = SimEventDomains::Meta()->StartQuarantinedSection();     // on a dispatcher that nobody knows
//         …
//     }
//
// A section belongs to its thread and mustn't span a wait (co_await): meanwhile the thread would do other work on the
// section's dispatcher, and another thread may come back.
#include "core/events/DirectEventDispatcher.h"

#include <memory>

namespace Qz::Core {

class EventDomain final : public Object {
    struct Local;

public:
    explicit EventDomain(std::string debugTag = {}) : _debugTag(std::move(debugTag)) {}

    // These two are about the calling thread. Dispatcher() is the active dispatcher, on which code publishes and
    // subscribes. Dispatchers() lists all: the active one first, then those that open sections have replaced, the
    // latest first.
    Ref<DirectEventDispatcher> Dispatcher();
    std::vector<Ref<DirectEventDispatcher>> Dispatchers();
    void RemoveAllSubscriptions();

    // Makes another dispatcher active, a new one if none is given, and gives the one that was active.
    Ref<DirectEventDispatcher> ReplaceCurrentDispatcher(Ref<DirectEventDispatcher> newDispatcher);

    // While a section lasts, another dispatcher is active. Its end also ends the sections that were started inside it.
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
