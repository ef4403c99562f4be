#pragma once
// Actions that are executed with a context, one after another or in parallel.
//
//     class ShowHint : public Object, public IExecutable<Ref<Tutorial>> {
//         Task<> Execute(Ref<Tutorial> tutorial) override { … }
//     };
//     co_await ExecuteAllSerial(effects, tutorial, true);      // stops at the first failure, and rethrows it
//     ExecuteAllParallel(effects, tutorial, false);            // doesn't wait for the actions
//
// `effects` is any list of Refs. ExecuteAllSerial skips null ones; ExecuteAllParallel throws.
#include "runtime/objects/Ref.h"
#include "runtime/tasks/Combine.h"

namespace Qz::Core {

template<class Context> class IExecutable {
public:
    virtual ~IExecutable() = default;
    virtual Task<> Execute(Context context) = 0;
};

template<class Actions, class Context> Task<> ExecuteAllSerial(Actions actions, Context context, bool blocking) {
    if (!blocking) {
        // If an action fails, the failure is reported as for any task that isn't awaited.
        (void)ExecuteAllSerial(std::move(actions), std::move(context), true);
        co_return;
    }
    for (const auto& action : actions)
        if (action) co_await action->Execute(context);
}

template<class Actions, class Context> Task<> ExecuteAllParallel(Actions actions, Context context, bool blocking) {
    std::vector<Task<>> started;
    for (const auto& action : actions) started.push_back(action->Execute(context));
    if (blocking) co_await WhenAll(std::move(started));
}

} // namespace Qz::Core
