#pragma once
// One end of a TCP connection. One thread may receive while another thread sends.
//
//     Ref<TcpSocket> socket = TcpSocket::Connect("203.0.113.7", 4000);
//     socket->Send(message);                          // sends the whole message, or ends the connection
//     while (socket->Receive(buffer)) …               // until the peer closes the connection
//     socket->StopReceiving();                        // on another thread: ends the loop above
//
// Failures throw SocketException. If the attempt to connect is cancelled, Connect() soon throws
// OperationCanceledException.
#include "runtime/objects/Ref.h"
#include "runtime/tasks/Cancellation.h"
#include "runtime/time/TimeSpan.h"

#include <atomic>
#include <span>

namespace Qz::Multiplayer {

class SocketException : public IOException {
public:
    explicit SocketException(int32_t nativeErrorCode);
    int32_t NativeErrorCode() const noexcept { return _nativeErrorCode; } // the system's errno

private:
    int32_t _nativeErrorCode;
};

class TcpSocket final : public Object {
public:
    static Ref<TcpSocket> Connect(const std::string& address, int32_t port, const CancellationToken& token = {});
    explicit TcpSocket(int32_t handle) noexcept : _handle(handle) {} // takes ownership of a connected socket
    ~TcpSocket() override;

    // Blocks until the buffer is full. Returns false if the peer closes the connection or StopReceiving() is called
    // before that. Any bytes received until then are lost.
    bool Receive(std::span<uint8_t> buffer);
    void StopReceiving() noexcept;

    void Send(std::span<const uint8_t> message);
    bool CanSendImmediately() const noexcept; // true if a short message can be sent without blocking

    bool Connected() const noexcept { return _isConnected; } // false once an operation has detected a closed connection
    void Disconnect();

    // Connect() and Send() fail if the peer doesn't respond for this long. Receive() has no time limit.
    static constexpr TimeSpan cDefaultTimeout = TimeSpan::FromSeconds(5);
    TimeSpan SendTimeout = cDefaultTimeout;

private:
    [[noreturn]] void DisconnectAndThrow(int32_t error);

    const int32_t _handle;
    std::atomic<bool> _isConnected = true;
    std::atomic<bool> _isReceivingOver = false;
};

} // namespace Qz::Multiplayer
