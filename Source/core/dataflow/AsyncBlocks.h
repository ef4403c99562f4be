#pragma once
// The steps of a long operation, such as logging in, and their progress. DataflowBuilder.h combines them.
//
//     class Authenticate : public Object, public IAsyncActionBlock {                        // does something
//         Task<> PerformAsync() override { … }
//     class CreateSession : public Object, public IAsyncGeneratorBlock<Ref<Session>> {      // returns something
//         Task<Ref<Session>> ProduceAsync() override { … }
//     class LoadGame : public Object, public IAsyncTransformBlock<Ref<Session>, Ref<Game>> { // turns one into another
//         Task<Ref<Game>> ProduceAsync(Ref<Session> session) override { … }
//     class ShowGame : public Object, public IAsyncActionBlockOf<Ref<Game>> {               // does something with it
//         Task<> PerformAsync(Ref<Game> game) override { … }
//
// Each of them also counts its tasks:
//
//         int32_t TotalNumberOfTasks() const override { return 1; }
//         int32_t NumberOfCompletedTasks() const override { return _completed; }
//
// A class that counts the tasks of others derives from ITaskCounter virtually, as the steps do.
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

// A step that returns something can also be used as one that doesn't.
template<class Output, class... Input> class IAsyncProducingBlock : public IAsyncActionBlockOf<Input...> {
public:
    virtual Task<Output> ProduceAsync(Input... input) = 0;
    Task<> PerformAsync(Input... input) final { return ProduceAsync(std::move(input)...); }
};
template<class Output> using IAsyncGeneratorBlock = IAsyncProducingBlock<Output>;
template<class Input, class Output> using IAsyncTransformBlock = IAsyncProducingBlock<Output, Input>;

// A step that asks the player, or drives the loading screen.
class IProgressControlBlock {
public:
    virtual ~IProgressControlBlock() = default;
    virtual void SetProgressController(const Ref<ProgressController>& controller) = 0;
};

} // namespace Qz::Core::Dataflow
