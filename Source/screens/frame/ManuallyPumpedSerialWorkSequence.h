#pragma once
// A queue of work that is done one piece after the other, and only while it is pumped.
//
//     auto presentation = New<ManuallyPumpedSerialWorkSequence>();
//     Task<> shown = presentation->Queue([hud] { return hud->FadeIn(); });    // an action, or one that returns a task
//     Task<int> score = presentation->Queue([hud] { return hud->Score(); });
//     auto workload = New<PumpedWorkSequenceWorkload>(presentation);          // for ThrottlingWorkloadTree.h
//
// The next piece starts when the one before it is over, whatever that one waits for. After a wait, a piece continues in
// the sequence's own context, and so in a later pump. If a piece waits for other work in its own sequence, it must pass
// that to InlineOrQueue: queued after the piece, it would never get its turn.
//
// Queue and pump on one thread only. Work that hasn't ended is destroyed with the sequence, and so are the coroutines
// that wait for it. Work often holds a Ref to the sequence that it waits in, through the services of its screen. Call
// Close() when the game ends, or neither is ever destroyed.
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
    void Close(); // drops the work that is there, and all that is still to come

private:
    // A piece's place in the queue. It is a local variable of the piece's coroutine; when that ends, the next piece may
    // start.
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

    // Static, with a pointer, so that queued work doesn't keep the sequence alive.
    template<class F> static Task<ResultOf<F>> DoInTurn(ManuallyPumpedSerialWorkSequence* self, F work) {
        Turn turn(*self);
        co_await turn;
        if constexpr (std::same_as<ResultOf<F>, std::invoke_result_t<F&>>) {
            co_return work();
        } else {
            co_await PostTo(*self->_context);
            co_return co_await work();
        }
    }

    bool TryStartNext();

    std::deque<Turn*> _queued;
    Turn* _current = nullptr;
    bool _isClosed = false;
    // Destroyed first, because it destroys the piece that is in progress.
    std::unique_ptr<SynchronizationContext> _context = std::make_unique<SynchronizationContext>();
};

// Blocks the frame for as long as there is work.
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
