#pragma once
// Cooperative cancellation of running work.
//
//     CancellationTokenSource round;                  // kept by the code that may cancel; copies share one state
//     Play(round.GetToken());
//     round.Cancel();
//
//     while (!token.IsCancellationRequested()) …      // in the work; a default token is never cancelled
//     token.ThrowIfCancellationRequested();           // ends a coroutine as cancelled
//     CancellationCallback stop(token, [socket] { socket->Close(); });   // called by Cancel, see below
#include <functional>
#include <stop_token>

namespace Qz {

class CancellationToken {
public:
    CancellationToken() noexcept = default;
    explicit CancellationToken(std::stop_token token) noexcept : _token(std::move(token)) {}

    bool IsCancellationRequested() const noexcept { return _token.stop_requested(); }
    void ThrowIfCancellationRequested() const; // throws OperationCanceledException

private:
    friend class CancellationCallback;
    std::stop_token _token;
};

class CancellationTokenSource {
public:
    CancellationToken GetToken() const noexcept { return CancellationToken(_source.get_token()); }
    bool IsCancellationRequested() const noexcept { return _source.stop_requested(); }
    void Cancel() noexcept { _source.request_stop(); }

private:
    std::stop_source _source;
};

// Invokes `call` when the token is cancelled, or immediately if it already is. The destructor prevents the call, or
// waits until it returns if it is running on another thread. `call` must not throw.
class CancellationCallback {
public:
    CancellationCallback(const CancellationToken& token, std::function<void()> call)
        : _callback(token._token, std::move(call)) {}

private:
    std::stop_callback<std::function<void()>> _callback;
};

} // namespace Qz
