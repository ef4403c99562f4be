#include "screens/assets/content/Turns.h"

#include "runtime/Exception.h"

namespace Brackwen::Client {

Task<Turn> Turns::Take(std::string key) {
    const TaskCompletionSource<> end;
    Turn turn(end);
    if (const Task<> previous = std::exchange(_last[key], end.GetTask())) co_await previous.End();
    if (_isClosed) throw OperationCanceledException();
    co_return turn;
}

} // namespace Brackwen::Client
