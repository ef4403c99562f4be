#include "toolkit/containers/ReferenceRuns.h"

#include <algorithm>

namespace Qz::Core::Collections {

int64_t ReferenceRuns::Allocate(int64_t size) {
    std::lock_guard guard(_lock);
    int64_t best = cNoFreeRun, bestLength = INT64_MAX;
    for (size_t run = 0; run < _runs.size(); ++run) {
        const int64_t length = EndOf(run) - _runs[run].start;
        if (_runs[run].references != 0 || length < size || length >= bestLength) continue;
        best = _runs[run].start;
        bestLength = length;
    }
    if (best != cNoFreeRun) AddReferencesLocked(best, best + size, 1);
    return best;
}

void ReferenceRuns::AddReferences(int64_t start, int64_t end, int32_t references) {
    std::lock_guard guard(_lock);
    AddReferencesLocked(start, end, references);
}

std::vector<ReferenceRuns::Run> ReferenceRuns::Runs() const {
    std::lock_guard guard(_lock);
    return _runs;
}

void ReferenceRuns::AddReferencesLocked(int64_t start, int64_t end, int32_t references) {
    if (start == end) return;
    const size_t first = SplitAt(start);
    const size_t afterLast = SplitAt(end);
    for (size_t run = first; run < afterLast; ++run) _runs[run].references += references;
    JoinWithPrevious(afterLast);
    JoinWithPrevious(first);
}

// Returns the position in `_runs` of the run that starts at element `index`, and splits a run if necessary. If `index`
// is the end of the storage, returns the number of runs.
size_t ReferenceRuns::SplitAt(int64_t index) {
    const auto at = std::ranges::lower_bound(_runs, index, {}, &Run::start);
    const size_t run = at - _runs.begin();
    if (index < _capacity && (at == _runs.end() || at->start != index))
        _runs.insert(at, {index, _runs[run - 1].references});
    return run;
}

void ReferenceRuns::JoinWithPrevious(size_t run) {
    if (run == 0 || run >= _runs.size() || _runs[run].references != _runs[run - 1].references) return;
    _runs.erase(_runs.begin() + run);
}

} // namespace Qz::Core::Collections
