#pragma once
// Work that is done a piece at a time, when the frame asks for it.
//
//     class PassiveUpdate : public Object, public IFramePumpedWorkload {
//         WorkloadStatus Status() const override { return WorkloadStatus::ConsistentWork; }
//         WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;
//         WorkloadStatus PerformReentrantFrameWork(TimeSpan) override { return WorkloadStatus::NoOutstandingWork; }
//     };
//
// The tree of ThrottlingWorkloadTree.h decides what is done before what.
#include "runtime/objects/Ref.h"
#include "runtime/time/TimeSpan.h"

#include <vector>

namespace Qz::DeferredClient {

enum class WorkloadStatus : int32_t {
    NoOutstandingWork,
    BlockingWork,  // must be finished before anything of lower rank continues
    ConsistentWork // to be done every frame, without holding up anything
};

// Returns the more urgent of the two: BlockingWork, then ConsistentWork, then NoOutstandingWork.
WorkloadStatus CombineWith(WorkloadStatus status, WorkloadStatus other);

class IFramePumpedWorkload {
public:
    virtual ~IFramePumpedWorkload() = default;

    virtual WorkloadStatus Status() const = 0; // does no work

    virtual WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) = 0;
    // Called instead of PerformFrameWork when the frame returns to this workload, or to one above it. Work that must
    // happen only once a frame does nothing here.
    virtual WorkloadStatus PerformReentrantFrameWork(TimeSpan deltaFrameTime) {
        return PerformFrameWork(deltaFrameTime);
    }
};

using Workloads = std::vector<Ref<IFramePumpedWorkload>>;

WorkloadStatus StatusOf(const Workloads& workloads);

// Several workloads that count as one. Each has its turn, whatever those before it return.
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
