#include "core/dataflow/DataflowBuilder.h"

namespace Qz::Core::Dataflow {

static int32_t Sum(const std::vector<Ref<ITaskCounter>>& parts, int32_t (ITaskCounter::*count)() const) {
    int32_t sum = 0;
    for (const Ref<ITaskCounter>& part : parts)
        if (part) sum += (part.Get()->*count)();
    return sum;
}

int32_t CombinedBlock::TotalNumberOfTasks() const { return Sum(_parts, &ITaskCounter::TotalNumberOfTasks); }
int32_t CombinedBlock::NumberOfCompletedTasks() const { return Sum(_parts, &ITaskCounter::NumberOfCompletedTasks); }

void CombinedBlock::SetProgressController(const Ref<ProgressController>& controller) {
    for (const Ref<ITaskCounter>& part : _parts) DataflowBuilder::SafeSetProgressController(part, controller);
}

void DataflowBuilder::SafeSetProgressController(const Ref<ITaskCounter>& block,
                                                const Ref<ProgressController>& controller) {
    if (const Ref<IProgressControlBlock> taking = block.As<IProgressControlBlock>())
        taking->SetProgressController(controller);
}

} // namespace Qz::Core::Dataflow
