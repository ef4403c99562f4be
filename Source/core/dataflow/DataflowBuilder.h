#pragma once
// Combines steps (AsyncBlocks.h) into larger steps.
//
//     Ref<IAsyncActionBlock> login = DataflowBuilder::InSeries({
//         New<Authenticate>(),
//         DataflowBuilder::InConcurrence({New<LoadTexts>(), New<LoadAudio>()}),
//         DataflowBuilder::InSeries(New<CreateSession>(), New<LoadGame>(), New<ShowGame>()),   // each takes the result
//     });                                                                                      // of the previous one
//     DataflowBuilder::SafeSetProgressController(login, controller);       // passed on to all steps that use one
//     co_await login->PerformAsync();                                      // can be repeated
//
// If a step fails or is cancelled, so does the combined step, and the remaining steps aren't performed. Between steps,
// execution returns to the context in which the combined step was started.
#include "core/dataflow/AsyncBlocks.h"
#include "runtime/tasks/Combine.h"

namespace Qz::Core::Dataflow {

// The base class of all combined steps. It adds up the tasks of its parts, and passes the ProgressController on to
// them. A null part has no tasks, and fails when it is performed.
class CombinedBlock : public Object, public virtual ITaskCounter, public IProgressControlBlock {
public:
    int32_t TotalNumberOfTasks() const override;
    int32_t NumberOfCompletedTasks() const override;
    void SetProgressController(const Ref<ProgressController>& controller) override;

protected:
    explicit CombinedBlock(std::vector<Ref<ITaskCounter>> parts) : _parts(std::move(parts)) {}

private:
    const std::vector<Ref<ITaskCounter>> _parts;
};

template<class... Input> class StepsBlock : public CombinedBlock, public IAsyncActionBlockOf<Input...> {
public:
    using Steps = std::vector<Ref<IAsyncActionBlockOf<Input...>>>;
    explicit StepsBlock(Steps steps) : CombinedBlock({steps.begin(), steps.end()}), _steps(std::move(steps)) {}

protected:
    const Steps _steps;
};

template<class... Input> class SeriesActionBlock final : public StepsBlock<Input...> {
public:
    using StepsBlock<Input...>::StepsBlock;
    Task<> PerformAsync(Input... input) override {
        for (const auto& step : this->_steps) co_await step->PerformAsync(input...);
    }
};

template<class... Input> class ConcurrentActionBlock final : public StepsBlock<Input...> {
public:
    using StepsBlock<Input...>::StepsBlock;
    Task<> PerformAsync(Input... input) override {
        std::vector<Task<>> started;
        for (const auto& step : this->_steps) started.push_back(step->PerformAsync(input...));
        return WhenAll(std::move(started));
    }
};

// Two steps, the second of which takes the result of the first.
template<class Between, class... Input>
class PassingActionBlock final : public CombinedBlock, public IAsyncActionBlockOf<Input...> {
public:
    PassingActionBlock(Ref<IAsyncProducingBlock<Between, Input...>> first, Ref<IAsyncActionBlockOf<Between>> second)
        : CombinedBlock({first, second}), _first(std::move(first)), _second(std::move(second)) {}

    Task<> PerformAsync(Input... input) override {
        Between between = co_await _first->ProduceAsync(std::move(input)...);
        co_await _second->PerformAsync(std::move(between));
    }

private:
    const Ref<IAsyncProducingBlock<Between, Input...>> _first;
    const Ref<IAsyncActionBlockOf<Between>> _second;
};

template<class Output, class Between, class... Input>
class PassingProducingBlock final : public CombinedBlock, public IAsyncProducingBlock<Output, Input...> {
public:
    PassingProducingBlock(Ref<IAsyncProducingBlock<Between, Input...>> first,
                          Ref<IAsyncProducingBlock<Output, Between>> second)
        : CombinedBlock({first, second}), _first(std::move(first)), _second(std::move(second)) {}

    Task<Output> ProduceAsync(Input... input) override {
        Between between = co_await _first->ProduceAsync(std::move(input)...);
        co_return co_await _second->ProduceAsync(std::move(between));
    }

private:
    const Ref<IAsyncProducingBlock<Between, Input...>> _first;
    const Ref<IAsyncProducingBlock<Output, Between>> _second;
};

template<class Input> class SequenceActionBlock final : public CombinedBlock, public IAsyncActionBlockOf<Input> {
public:
    explicit SequenceActionBlock(Ref<IAsyncActionBlock> inner) : CombinedBlock({inner}), _inner(std::move(inner)) {}
    Task<> PerformAsync(Input) override { return _inner->PerformAsync(); }

private:
    const Ref<IAsyncActionBlock> _inner;
};

template<class Input>
class SequenceTransformBlock final : public CombinedBlock, public IAsyncTransformBlock<Input, Input> {
public:
    explicit SequenceTransformBlock(Ref<IAsyncActionBlockOf<Input>> inner)
        : CombinedBlock({inner}), _inner(std::move(inner)) {}
    Task<Input> ProduceAsync(Input input) override {
        co_await _inner->PerformAsync(input);
        co_return input;
    }

private:
    const Ref<IAsyncActionBlockOf<Input>> _inner;
};

namespace DataflowBuilder {

// If the steps take an input, its type must be specified: InParallel<Ref<Session>>({…}). All steps get the same input.
template<class... Input> using Steps = std::type_identity_t<std::vector<Ref<IAsyncActionBlockOf<Input...>>>>;

// Runs the steps one after another.
inline Ref<IAsyncActionBlock> InSeries(Steps<> steps) { return New<SeriesActionBlock<>>(std::move(steps)); }
// Also runs the steps one after another. Use it for steps that are independent of each other but mustn't run at the
// same time.
template<class... Input> Ref<IAsyncActionBlockOf<Input...>> InParallel(Steps<Input...> steps) {
    return New<SeriesActionBlock<Input...>>(std::move(steps));
}
// Runs all steps at the same time. The combined step ends when all of them have ended.
template<class... Input> Ref<IAsyncActionBlockOf<Input...>> InConcurrence(Steps<Input...> steps) {
    return New<ConcurrentActionBlock<Input...>>(std::move(steps));
}

// Helpers that let the compiler deduce the input and output types of steps.
template<class Output, class... Input>
Ref<IAsyncProducingBlock<Output, Input...>> AsProducing(IAsyncProducingBlock<Output, Input...>* block) {
    return RefTo(block);
}
template<class Output, class Between, class... Input>
Ref<IAsyncProducingBlock<Output, Input...>> CreateProducingBlock(Ref<IAsyncProducingBlock<Between, Input...>> first,
                                                                 Ref<IAsyncProducingBlock<Output, Between>> second) {
    return New<PassingProducingBlock<Output, Between, Input...>>(std::move(first), std::move(second));
}
template<class Between, class... Input>
Ref<IAsyncActionBlockOf<Input...>> CreateActionBlock(Ref<IAsyncProducingBlock<Between, Input...>> first,
                                                     std::type_identity_t<Ref<IAsyncActionBlockOf<Between>>> second) {
    return New<PassingActionBlock<Between, Input...>>(std::move(first), std::move(second));
}

// Runs two steps in sequence, and passes the result of the first to the second. The combined step takes the input of
// the first step, and returns the result of the second.
template<class First, class Second> auto InSeries(const Ref<First>& first, const Ref<Second>& second) {
    if constexpr (requires { AsProducing(second.Get()); })
        return CreateProducingBlock(AsProducing(first.Get()), AsProducing(second.Get()));
    else
        return CreateActionBlock(AsProducing(first.Get()), second);
}
template<class First, class Second, class... More>
auto InSeries(const Ref<First>& first, const Ref<Second>& second, const Ref<More>&... more) {
    return InSeries(InSeries(first, second), more...);
}

// Adapts a step without an input for use in a chain of steps that pass on a value. The step ignores the value.
template<class Input> Ref<IAsyncActionBlockOf<Input>> AsAction(const Ref<IAsyncActionBlock>& inner) {
    if (Ref<IAsyncActionBlockOf<Input>> itself = inner.As<IAsyncActionBlockOf<Input>>()) return itself;
    return New<SequenceActionBlock<Input>>(inner);
}
// Adapts a step without a result for use in the middle of a chain. Its input is passed on to the next step.
template<class Input>
Ref<IAsyncTransformBlock<Input, Input>> AsTransform(const Ref<IAsyncActionBlockOf<Input>>& inner) {
    return New<SequenceTransformBlock<Input>>(inner);
}
template<class Input> Ref<IAsyncTransformBlock<Input, Input>> AsTransform(const Ref<IAsyncActionBlock>& inner) {
    return AsTransform<Input>(AsAction<Input>(inner));
}

// Does nothing if the step is null or doesn't take a controller.
void SafeSetProgressController(const Ref<ITaskCounter>& block, const Ref<ProgressController>& controller);

} // namespace DataflowBuilder

} // namespace Qz::Core::Dataflow
