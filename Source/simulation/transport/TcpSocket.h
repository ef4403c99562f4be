#pragma once
// One end of a TCP connection, for one thread that receives and another that sends.
//
//     Ref<TcpSocket> socket = TcpSocket::Connect("203.0.113.7", 4000);
//     socket->Send(message);                          // whole, or the connection is over
//     while (socket->Receive(buffer)) …               // on the receiving thread: until the peer closes, or
//     socket->StopReceiving();                        // somebody else has had enough
//
// Failures raise SocketException.
#include "runtime/objects/Ref.h"
#include "runtime/time/TimeSpan.h"

#include <atomic>
#include <span>

namespace Qz::Multiplayer {

class SocketException : public IOException {
public:
    explicit SocketException(int32_t nativeErrorCode);
    int32_t NativeErrorCode() const noexcept { return _nativeErrorCode; } // the system's

private:
    int32_t _nativeErrorCode;
};

class TcpSocket final : public Object {
public:
    static Ref<TcpSocket> Connect(const std::string& address, int32_t port);
    explicit TcpSocket(int32_t handle) noexcept : _handle(handle) {} // of a connected socket, which it takes over
    ~TcpSocket() override;

    // Fills the buffer. False when nothing more will come; what came of it until then is dropped.
    bool Receive(std::span<uint8_t> buffer);
    void StopReceiving() noexcept;

    void Send(std::span<const uint8_t> message);
    bool HasRoomToSend() const noexcept; // without waiting for the peer

    bool Connected() const noexcept { return _isConnected; } // as far as the last operation could tell
    void Disconnect();

    // A peer that takes nothing for so long counts as lost, and one that doesn't answer as absent.
    static constexpr TimeSpan cPatience = TimeSpan::FromSeconds(5);
    TimeSpan Patience = cPatience;

private:
    [[noreturn]] void Fail(int32_t error);

    const int32_t _handle;
    std::atomic<bool> _isConnected = true;
    std::atomic<bool> _isReceivingOver = false;
};

} // namespace Qz::Multiplayer
