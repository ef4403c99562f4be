#pragma once
// A named channel of events that code can use without having a dispatcher. Every thread has its own dispatchers for it:
// an event only reaches subscribers on the thread that published it.
//
//     PublishGlobal(SimEventDomains::Meta(), LevelUpEvent{5});
//     {
//         auto section = SimEventDomains::Meta()->StartQuarantinedSection();     // on a new, separate dispatcher
//         …
//     }
//
// A section belongs to its thread and mustn't span a co_await: in the meantime, the thread would do other work on the
// section's dispatcher, and the coroutine might resume on another thread.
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

    // Activates another dispatcher, a new one if none is given, and returns the one that was active.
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
