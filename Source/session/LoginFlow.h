#pragma once
// Runs the login as a graph of steps (core/dataflow/DataflowBuilder.h), and tracks its progress. LoginFlow is available
// as a service in the container.
//
//     container->AddInstance(New<LoginFlow>(DataflowBuilder::InSeries({New<LoadTexts>(), …})));
//     co_await flow->RunAsync();                     // can be called again after a failure
//
// A step counts as one task in the progress if it derives from SingleTaskBlock, and isn't counted if it derives from
// IgnoredTaskBlock:
//
//     class LoadTexts final : public SingleTaskBlock, public IAsyncActionBlock {
//         Task<> PerformAsync() override { …; _completed = true; }
#include "content/Names.h"
#include "core/dataflow/DataflowBuilder.h"
#include "core/dataflow/ProgressController.h"

namespace Brackwen::Client {

using Dataflow::IAsyncActionBlock;
using Dataflow::ProgressController;

class SingleTaskBlock : public Object, public virtual Dataflow::ITaskCounter {
public:
    int32_t TotalNumberOfTasks() const override { return 1; }
    int32_t NumberOfCompletedTasks() const override { return _completed ? 1 : 0; }

protected:
    bool _completed = false;
};

class IgnoredTaskBlock : public Object, public virtual Dataflow::ITaskCounter {
public:
    int32_t TotalNumberOfTasks() const override { return 0; }
    int32_t NumberOfCompletedTasks() const override { return 0; }
};

class LoginFlow final : public Object, public virtual Dataflow::ITaskCounter {
public:
    explicit LoginFlow(Ref<IAsyncActionBlock> loginDataflow) : _loginDataflow(std::move(loginDataflow)) {
        Dataflow::DataflowBuilder::SafeSetProgressController(_loginDataflow, Progress);
    }

    Task<> RunAsync() { return _loginDataflow->PerformAsync(); }
    int32_t TotalNumberOfTasks() const override { return _loginDataflow->TotalNumberOfTasks(); }
    int32_t NumberOfCompletedTasks() const override { return _loginDataflow->NumberOfCompletedTasks(); }

    const Ref<ProgressController> Progress = New<ProgressController>();

private:
    const Ref<IAsyncActionBlock> _loginDataflow;
};

} // namespace Brackwen::Client
