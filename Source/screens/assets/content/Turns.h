#pragma once
// Makes pieces of work on the same thing run one after the other, in the order in which they were requested.
//
//     const Turn turn = co_await _turns.Take(bundle->hash);     // once the earlier turns for it have ended
//     …                                                         // the turn ends with the coroutine, however it ends
//
//     _turns.Close();                                           // cancels all that wait for a turn, now and later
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
