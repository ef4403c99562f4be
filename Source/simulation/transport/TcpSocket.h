#pragma once
// A TcpSocket is one end of a TCP connection. One thread may receive while another one sends.
//
//     Ref<TcpSocket> socket = TcpSocket::Connect("203.0.113.7", 4000);
//     socket->Send(message);                          // whole, or the connection is over
//     while (socket->Receive(buffer)) …               // on the receiving thread: until the peer closes, or
//     socket->StopReceiving();                        // another thread calls this
//
// Failures throw SocketException. A cancelled attempt to connect ends soon, and throws OperationCanceledException.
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
    explicit TcpSocket(int32_t handle) noexcept : _handle(handle) {} // takes over a connected socket
    ~TcpSocket() override;

    // Waits until the buffer is full. Returns false if the peer sends no more; what came until then is lost.
    bool Receive(std::span<uint8_t> buffer);
    void StopReceiving() noexcept;

    void Send(std::span<const uint8_t> message);
    bool HasRoomToSend() const noexcept; // true if Send() needn't wait for the peer

    bool Connected() const noexcept { return _isConnected; } // false once an operation has found the connection ended
    void Disconnect();

    // Connect() and Send() fail if the peer doesn't respond for this long. Receive() waits without a limit.
    static constexpr TimeSpan cPatience = TimeSpan::FromSeconds(5);
    TimeSpan Patience = cPatience;

private:
    [[noreturn]] void Fail(int32_t error);

    const int32_t _handle;
    std::atomic<bool> _isConnected = true;
    std::atomic<bool> _isReceivingOver = false;
};

} // namespace Qz::Multiplayer
