#pragma once
// Work that is done a piece at a time, when the frame asks for it. Nothing on the client runs by itself.
//
//     class PassiveUpdate : public Object, public IFramePumpedWorkload {
//         WorkloadStatus Status() const override { return WorkloadStatus::ConsistentWork; }
//         WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;
//         WorkloadStatus PerformReentrantFrameWork(TimeSpan) override { return WorkloadStatus::NoOutstandingWork; }
//     };
//
// Who does what before whom is decided by the tree of ThrottlingWorkloadTree.h.
#include "runtime/objects/Ref.h"
#include "runtime/time/TimeSpan.h"

#include <vector>

namespace Qz::DeferredClient {

enum class WorkloadStatus : int32_t {
    NoOutstandingWork,
    BlockingWork,  // must be finished before anything of lower rank goes on
    ConsistentWork // to be done every frame, and holds up nobody
};

// Blocking work outweighs consistent work, and that outweighs none.
WorkloadStatus CombineWith(WorkloadStatus status, WorkloadStatus other);

class IFramePumpedWorkload {
public:
    virtual ~IFramePumpedWorkload() = default;

    virtual WorkloadStatus Status() const = 0; // does no work

    virtual WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) = 0;
    // Called instead when the frame has come back to it, or to something above it. What must happen once a frame does
    // nothing here.
    virtual WorkloadStatus PerformReentrantFrameWork(TimeSpan deltaFrameTime) {
        return PerformFrameWork(deltaFrameTime);
    }
};

using Workloads = std::vector<Ref<IFramePumpedWorkload>>;

WorkloadStatus StatusOf(const Workloads& workloads);

// Several that count as one: each has its turn, whatever those before it say.
class CompositeFramePumpedWorkload final : public Object, public IFramePumpedWorkload {
public:
    explicit CompositeFramePumpedWorkload(Workloads componentWorkloads)
        : _componentWorkloads(std::move(componentWorkloads)) {}

    WorkloadStatus Status() const override { return StatusOf(_componentWorkloads); }
    WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;
    WorkloadStatus PerformReentrantFrameWork(TimeSpan deltaFrameTime) override;

private:
    Workloads _componentWorkloads;
};

} // namespace Qz::DeferredClient
