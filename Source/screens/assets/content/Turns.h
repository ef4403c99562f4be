#pragma once
// Lets work on the same thing go on one after the other, in the order in which it was asked for.
//
//     const Turn turn = co_await _turns.Take(bundle->hash);     // as soon as those before have ended theirs
//     …                                                         // it ends with its holder, however that ends
//
//     _turns.Close();                                           // who waits for his turn is cancelled, now and later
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
    Dictionary<std::string, Task<>> _last; // of those who asked for each
    bool _isClosed = false;
};

} // namespace Brackwen::Client
