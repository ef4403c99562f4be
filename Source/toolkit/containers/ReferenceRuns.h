#pragma once
// Counts the references to each part of a shared storage, and allocates unused parts. An implementation detail of
// SharedBuffer.h.
#include <cstdint>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace Qz::Core::Collections {

class ReferenceRuns {
public:
    // Adjacent elements with the same number of references. A run ends where the next one starts.
    struct Run {
        int64_t start;
        int32_t references;
        bool operator==(const Run&) const = default;
    };
    static constexpr int64_t cNoFreeRun = -1;

    explicit ReferenceRuns(int64_t capacity) : _capacity(capacity) {}

    // Allocates `size` elements in the shortest free run that is long enough, and adds a reference to each. Returns the
    // index of the first element, or cNoFreeRun if no run is long enough.
    int64_t Allocate(int64_t size);
    void AddReferences(int64_t start, int64_t end, int32_t references);

    std::vector<Run> Runs() const;

private:
    int64_t EndOf(size_t run) const { return run + 1 < _runs.size() ? _runs[run + 1].start : _capacity; }
    size_t SplitAt(int64_t index);
    void JoinWithPrevious(size_t run);
    void AddReferencesLocked(int64_t start, int64_t end, int32_t references);

    mutable std::mutex _lock;
    std::vector<Run> _runs{{0, 0}}; // cover the whole storage; adjacent runs have different reference counts
    int64_t _capacity;
};

// Holds one reference to each element of a range until it is destroyed. Refers to no range if default-constructed.
class ReferencedRange {
public:
    ReferencedRange() = default;
    // Takes ownership of the references that Allocate added.
    ReferencedRange(std::shared_ptr<ReferenceRuns> runs, int64_t start, int64_t end)
        : _runs(std::move(runs)), _start(start), _end(end) {}
    ReferencedRange(const ReferencedRange& other) : ReferencedRange(other, 0, other._end - other._start) {}
    // Refers to a part of `whole`. `start` and `end` are relative to the start of `whole`.
    ReferencedRange(const ReferencedRange& whole, int64_t start, int64_t end)
        : ReferencedRange(whole._runs, whole._start + start, whole._start + end) {
        if (_runs) _runs->AddReferences(_start, _end, 1);
    }
    ReferencedRange(ReferencedRange&& other) noexcept = default;
    ReferencedRange& operator=(const ReferencedRange& other) { return *this = ReferencedRange(other); }
    ReferencedRange& operator=(ReferencedRange&& given) noexcept {
        ReferencedRange other(std::move(given));
        std::swap(_runs, other._runs);
        std::swap(_start, other._start);
        std::swap(_end, other._end);
        return *this;
    }
    ~ReferencedRange() {
        if (_runs) _runs->AddReferences(_start, _end, -1);
    }

private:
    std::shared_ptr<ReferenceRuns> _runs;
    int64_t _start = 0;
    int64_t _end = 0;
};

} // namespace Qz::Core::Collections
