#pragma once
// A line of work, one piece after the other, that moves on only when it is pumped.
//
//     auto presentation = New<ManuallyPumpedSerialWorkSequence>();
//     Task<> shown = presentation->Queue([hud] { return hud->FadeIn(); });    // an action, or what gives a task
//     Task<int> score = presentation->Queue([hud] { return hud->Score(); });
//     auto workload = New<PumpedWorkSequenceWorkload>(presentation);          // for ThrottlingWorkloadTree.h
//
// The next piece starts when the one before it is over, whatever that waits for meanwhile; it goes on in the sequence's
// own context, and so in a later pump. A piece that waits for other work of its own sequence gives that to
// InlineOrQueue: behind the piece it would never get its turn.
//
// Queued and pumped by one thread. Work that hasn't ended goes with the sequence, and so does whoever waits for it.
// Work often holds the sequence that it waits in, by the services of its screen: whoever ends the game calls Close().
#include "runtime/tasks/Combine.h"
#include "screens/frame/IFramePumpedWorkload.h"

#include <deque>
#include <memory>

namespace Qz::DeferredClient {

class ManuallyPumpedSerialWorkSequence : public Object {
public:
    ~ManuallyPumpedSerialWorkSequence() override { Close(); }

    template<class F> Task<ResultOf<F>> Queue(F work) { return DoInTurn(this, std::move(work)); }
    // At once if called from inside the sequence.
    template<class F> Task<ResultOf<F>> InlineOrQueue(F work) {
        return SynchronizationContext::Current() == _context.get() ? RunOn(*_context, std::move(work))
                                                                   : Queue(std::move(work));
    }

    bool HasOutstandingWork() const noexcept { return _current || !_queued.empty() || _context->HasWork(); }
    void ProcessWork();
    void Close(); // drops the work that is there, and all that is still to come

private:
    // A piece's place in the line. It lies in the piece's coroutine, with whose end the next may start.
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

    // Static, with a pointer: queued work doesn't keep the sequence.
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
    // Goes first: it destroys the piece that is in progress.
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
