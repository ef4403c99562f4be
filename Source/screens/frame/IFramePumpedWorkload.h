#pragma once
// Interface for work that the frame loop performs in steps.
//
//     class PassiveUpdate : public Object, public IFramePumpedWorkload {
//         WorkloadStatus Status() const override { return WorkloadStatus::ConsistentWork; }
//         WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;
//         WorkloadStatus PerformReentrantFrameWork(TimeSpan) override { return WorkloadStatus::NoOutstandingWork; }
//     };
//
// ThrottlingWorkloadTree.h determines the order in which workloads run.
#include "runtime/objects/Ref.h"
#include "runtime/time/TimeSpan.h"

#include <vector>

namespace Qz::DeferredClient {

enum class WorkloadStatus : int32_t {
    NoOutstandingWork,
    BlockingWork,  // must finish before workloads of lower rank continue
    ConsistentWork // runs every frame without blocking other workloads
};

// Returns the more urgent status. BlockingWork is the most urgent, followed by ConsistentWork.
WorkloadStatus CombineWith(WorkloadStatus status, WorkloadStatus other);

class IFramePumpedWorkload {
public:
    virtual ~IFramePumpedWorkload() = default;

    virtual WorkloadStatus Status() const = 0; // reports the status without doing any work

    virtual WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) = 0;
    // Called instead of PerformFrameWork after the frame has gone back to this workload or to one above it. Workloads
    // that must run at most once per frame do nothing here.
    virtual WorkloadStatus PerformReentrantFrameWork(TimeSpan deltaFrameTime) {
        return PerformFrameWork(deltaFrameTime);
    }
};

using Workloads = std::vector<Ref<IFramePumpedWorkload>>;

WorkloadStatus StatusOf(const Workloads& workloads);

// Combines several workloads into one. All of them run, regardless of the status that earlier ones return.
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
