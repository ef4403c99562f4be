#pragma once
// Makes coroutines that use the same key run one after another, in the order of their requests.
//
//     const Turn turn = co_await _turns.Take(bundle->hash);     // waits for the end of all earlier turns for this hash
//     …                                                         // the destructor of `turn` ends the turn
//
//     _turns.Close();                                           // cancels all waiting and later calls to Take()
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <optional>

namespace Brackwen::Client {

class Turn {
public:
    explicit Turn(TaskCompletionSource<> end) : _end(std::move(end)) {}
    Turn(Turn&& other) noexcept : _end(std::exchange(other._end, std::nullopt)) {}
    ~Turn() {
        if (_end) _end->TrySetResult();
    }

private:
    std::optional<TaskCompletionSource<>> _end;
};

class Turns {
public:
    Task<Turn> Take(std::string key);
    void Close() noexcept { _isClosed = true; }

private:
    Dictionary<std::string, Task<>> _last; // the end of the last turn for each key
    bool _isClosed = false;
};

} // namespace Brackwen::Client
