#include "screens/frame/ManuallyPumpedSerialWorkSequence.h"

#include "runtime/tasks/TaskState.h"

namespace Qz::DeferredClient {

void ManuallyPumpedSerialWorkSequence::Close() {
    _isClosed = true;
    while (!_queued.empty()) {
        const std::coroutine_handle<> piece = _queued.front()->_piece;
        _queued.pop_front();
        piece.destroy();
    }
    _context = std::make_unique<SynchronizationContext>(); // destroys the piece that is in progress
}

// Starts the next piece if none is in progress. If this piece ends without waiting, the following piece starts in a
// later pump, so that the results of both can be shown.
void ManuallyPumpedSerialWorkSequence::ProcessWork() {
    TryStartNext();
    if (!_current && !_context->HasWork()) return;
    const SynchronizationContext::Scope scope(*_context);
    do {
        _context->Pump();
    } while (TryStartNext());
}

bool ManuallyPumpedSerialWorkSequence::TryStartNext() {
    if (_current || _context->HasWork() || _queued.empty()) return false;
    _current = _queued.front();
    _queued.pop_front();
    const ResumingTurn turn;
    _current->_piece.resume();
    return true;
}

WorkloadStatus PumpedWorkSequenceWorkload::Status() const {
    return _workSequence->HasOutstandingWork() ? WorkloadStatus::BlockingWork : WorkloadStatus::NoOutstandingWork;
}

WorkloadStatus PumpedWorkSequenceWorkload::PerformFrameWork(TimeSpan) {
    _workSequence->ProcessWork();
    return Status();
}

} // namespace Qz::DeferredClient
