#pragma once
// Asks running work to stop.
//
//     CancellationTokenSource round;                  // kept by whoever may stop it; copies stand for the same
//     Play(round.GetToken());
//     round.Cancel();
//
//     while (!token.IsCancellationRequested()) …      // kept by the work; a default token is never cancelled
//     token.ThrowIfCancellationRequested();           // ends a coroutine as cancelled
//     CancellationCallback stop(token, [socket] { socket->Close(); });   // called by Cancel, or at once; until it goes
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

// When a CancellationCallback is destroyed while its call runs on another thread, it waits for the call. The call must
// not raise.
class CancellationCallback {
public:
    CancellationCallback(const CancellationToken& token, std::function<void()> call)
        : _callback(token._token, std::move(call)) {}

private:
    std::stop_callback<std::function<void()>> _callback;
};

} // namespace Qz
