#pragma once
// Interfaces for the steps of a long operation, such as logging in. Use DataflowBuilder.h to combine steps.
//
//     class Authenticate : public Object, public IAsyncActionBlock {                        // performs an action
//         Task<> PerformAsync() override { … }
//     class CreateSession : public Object, public IAsyncGeneratorBlock<Ref<Session>> {      // produces a value
//         Task<Ref<Session>> ProduceAsync() override { … }
//     class LoadGame : public Object, public IAsyncTransformBlock<Ref<Session>, Ref<Game>> { // converts a value
//         Task<Ref<Game>> ProduceAsync(Ref<Session> session) override { … }
//     class ShowGame : public Object, public IAsyncActionBlockOf<Ref<Game>> {               // consumes a value
//         Task<> PerformAsync(Ref<Game> game) override { … }
//
// Each step also reports its progress as a number of tasks:
//
//         int32_t TotalNumberOfTasks() const override { return 1; }
//         int32_t NumberOfCompletedTasks() const override { return _completed; }
//
// Steps derive virtually from ITaskCounter, so a class that combines steps must do so, too.
#include "runtime/objects/Ref.h"
#include "runtime/tasks/Task.h"

namespace Qz::Core::Dataflow {

class ProgressController;

class ITaskCounter {
public:
    virtual ~ITaskCounter() = default;
    virtual int32_t TotalNumberOfTasks() const = 0;
    virtual int32_t NumberOfCompletedTasks() const = 0;
};

// A step takes one input or none.
template<class... Input> class IAsyncActionBlockOf : public virtual ITaskCounter {
public:
    virtual Task<> PerformAsync(Input... input) = 0;
};
using IAsyncActionBlock = IAsyncActionBlockOf<>;

// A step with a result. It can also be used as a step without one.
template<class Output, class... Input> class IAsyncProducingBlock : public IAsyncActionBlockOf<Input...> {
public:
    virtual Task<Output> ProduceAsync(Input... input) = 0;
    Task<> PerformAsync(Input... input) final { return ProduceAsync(std::move(input)...); }
};
template<class Output> using IAsyncGeneratorBlock = IAsyncProducingBlock<Output>;
template<class Input, class Output> using IAsyncTransformBlock = IAsyncProducingBlock<Output, Input>;

// Implemented by steps that ask the player a question or control the loading screen.
class IProgressControlBlock {
public:
    virtual ~IProgressControlBlock() = default;
    virtual void SetProgressController(const Ref<ProgressController>& controller) = 0;
};

} // namespace Qz::Core::Dataflow
