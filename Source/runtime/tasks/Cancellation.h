#pragma once
// Asks running work to stop.
//
//     CancellationTokenSource round;                  // kept by the code that may stop it; copies share its state
//     Play(round.GetToken());
//     round.Cancel();
//
//     while (!token.IsCancellationRequested()) …      // kept by the work; a default token is never cancelled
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
    void ThrowIfCancellationRequested() const; // OperationCanceledException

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

// Makes the call when the token is cancelled, or immediately if it already is. Destroying the CancellationCallback
// prevents the call, or waits for it if it is running on another thread. The call must not throw.
class CancellationCallback {
public:
    CancellationCallback(const CancellationToken& token, std::function<void()> call)
        : _callback(token._token, std::move(call)) {}

private:
    std::stop_callback<std::function<void()>> _callback;
};

} // namespace Qz
