#pragma once
// A queue that runs pieces of work one at a time, and only while it is pumped.
//
//     auto presentation = New<ManuallyPumpedSerialWorkSequence>();
//     Task<> shown = presentation->Queue([hud] { return hud->FadeIn(); });    // the function may return a task
//     Task<int> score = presentation->Queue([hud] { return hud->Score(); });
//     auto workload = New<PumpedWorkSequenceWorkload>(presentation);          // add it to a ThrottlingWorkloadTree
//
// A piece starts when the previous piece has ended, regardless of what the previous piece waits for. After a wait, a
// piece continues in the sequence's own context, and therefore in a later pump. To wait for other work in the same
// sequence, a piece must use InlineOrQueue. With Queue, the work would never start.
//
// Queue and pump on the same thread only. Destroying the sequence also destroys unfinished work and the coroutines that
// wait for it. Work often holds a Ref to its own sequence through the services of its screen. Call Close() when the
// game ends to break this cycle. Otherwise, neither is ever destroyed.
#include "runtime/tasks/Combine.h"
#include "screens/frame/IFramePumpedWorkload.h"

#include <deque>
#include <memory>

namespace Qz::DeferredClient {

class ManuallyPumpedSerialWorkSequence : public Object {
public:
    ~ManuallyPumpedSerialWorkSequence() override { Close(); }

    template<class F> Task<ResultOf<F>> Queue(F work) { return DoInTurn(this, std::move(work)); }
    // Queues the work, or starts it immediately if called from inside the sequence.
    template<class F> Task<ResultOf<F>> InlineOrQueue(F work) {
        return SynchronizationContext::Current() == _context.get() ? RunOn(*_context, std::move(work))
                                                                   : Queue(std::move(work));
    }

    bool HasOutstandingWork() const noexcept { return _current || !_queued.empty() || _context->HasWork(); }
    void ProcessWork();
    void Close(); // drops all unfinished and future work

private:
    // A piece's place in the queue, stored as a local variable of the piece's coroutine. When the coroutine ends, the
    // next piece may start.
    class Turn {
    public:
        explicit Turn(ManuallyPumpedSerialWorkSequence& sequence) noexcept : _sequence(sequence) {}
        ~Turn() {
            if (_sequence._current == this) _sequence._current = nullptr;
        }
        Turn(const Turn&) = delete;

        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<> piece) {
            if (_sequence._isClosed) return piece.destroy();
            _piece = piece;
            _sequence._queued.push_back(this);
        }
        void await_resume() const noexcept {}

    private:
        friend class ManuallyPumpedSerialWorkSequence;

        ManuallyPumpedSerialWorkSequence& _sequence;
        std::coroutine_handle<> _piece;
    };

    // Static, because a member coroutine would keep the sequence alive while the work is queued.
    template<class F> static Task<ResultOf<F>> DoInTurn(ManuallyPumpedSerialWorkSequence* sequence, F work) {
        Turn turn(*sequence);
        co_await turn;
        if constexpr (std::same_as<ResultOf<F>, std::invoke_result_t<F&>>) {
            co_return work();
        } else {
            co_await PostTo(*sequence->_context);
            co_return co_await work();
        }
    }

    bool TryStartNext();

    std::deque<Turn*> _queued;
    Turn* _current = nullptr;
    bool _isClosed = false;
    // Declared last, so that it is destroyed before the members that the piece in progress uses.
    std::unique_ptr<SynchronizationContext> _context = std::make_unique<SynchronizationContext>();
};

// Blocks the frame while the sequence has work.
class PumpedWorkSequenceWorkload final : public Object, public IFramePumpedWorkload {
public:
    explicit PumpedWorkSequenceWorkload(Ref<ManuallyPumpedSerialWorkSequence> workSequence)
        : _workSequence(std::move(workSequence)) {}

    WorkloadStatus Status() const override;
    WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;

private:
    Ref<ManuallyPumpedSerialWorkSequence> _workSequence;
};

} // namespace Qz::DeferredClient
