#include "screens/frame/IFramePumpedWorkload.h"

namespace Qz::DeferredClient {

using enum WorkloadStatus;

WorkloadStatus CombineWith(WorkloadStatus status, WorkloadStatus other) {
    switch (status) {
    case NoOutstandingWork: return other;
    case BlockingWork: return BlockingWork;
    case ConsistentWork: return other == BlockingWork ? BlockingWork : ConsistentWork;
    }
    throw ArgumentOutOfRangeException("status", "There is no such status of a workload.");
}

WorkloadStatus StatusOf(const Workloads& workloads) {
    WorkloadStatus status = NoOutstandingWork;
    for (const Ref<IFramePumpedWorkload>& workload : workloads) status = CombineWith(status, workload->Status());
    return status;
}

WorkloadStatus CompositeFramePumpedWorkload::PerformFrameWork(TimeSpan deltaFrameTime) {
    WorkloadStatus status = NoOutstandingWork;
    for (const Ref<IFramePumpedWorkload>& component : _componentWorkloads)
        status = CombineWith(status, component->PerformFrameWork(deltaFrameTime));
    return status;
}

WorkloadStatus CompositeFramePumpedWorkload::PerformReentrantFrameWork(TimeSpan deltaFrameTime) {
    WorkloadStatus status = NoOutstandingWork;
    for (const Ref<IFramePumpedWorkload>& component : _componentWorkloads)
        status = CombineWith(status, component->PerformReentrantFrameWork(deltaFrameTime));
    return status;
}

} // namespace Qz::DeferredClient
