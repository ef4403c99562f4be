#include "simulation/transport/TcpSocket.h"

#include <cerrno>
#include <memory>
#include <system_error>

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Qz::Multiplayer {

namespace {

bool WaitUntilWritable(int32_t handle, TimeSpan timeout) noexcept {
    pollfd writable{handle, POLLOUT, 0};
    int ready;
    do {
        ready = ::poll(&writable, 1, static_cast<int>(timeout.TotalMilliseconds()));
    } while (ready < 0 && errno == EINTR);
    return ready > 0;
}

// Connects with a timeout, because a single call to connect() may block for minutes if the address doesn't respond.
// Each call blocks for a fraction of a second, and the next call continues the same attempt, unless it was cancelled.
int ConnectTo(int32_t handle, const addrinfo& address, const CancellationToken& token) {
    constexpr TimeSpan cPart = TimeSpan::FromMilliseconds(250);
    constexpr timeval part{0, cPart.ticks / 10};
    ::setsockopt(handle, SOL_SOCKET, SO_SNDTIMEO, &part, sizeof part);
    for (TimeSpan left = TcpSocket::cDefaultTimeout; left > TimeSpan::Zero; left -= cPart) {
        token.ThrowIfCancellationRequested();
        if (::connect(handle, address.ai_addr, address.ai_addrlen) == 0) return 0;
        if (errno != EINPROGRESS && errno != EALREADY) return errno;
    }
    return ETIMEDOUT;
}

} // namespace

SocketException::SocketException(int32_t nativeErrorCode)
    : IOException(std::generic_category().message(nativeErrorCode)), _nativeErrorCode(nativeErrorCode) {}

Ref<TcpSocket> TcpSocket::Connect(const std::string& address, int32_t port, const CancellationToken& token) {
    const addrinfo wanted{.ai_flags = AI_NUMERICSERV, .ai_family = AF_UNSPEC, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (::getaddrinfo(address.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0)
        throw SocketException(EHOSTUNREACH);
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> addresses(found, ::freeaddrinfo);

    int error = EHOSTUNREACH;
    for (const addrinfo* each = found; each; each = each->ai_next) {
        const int32_t handle = ::socket(each->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
        if (handle < 0) throw SocketException(errno);
        auto socket = New<TcpSocket>(handle);
        error = ConnectTo(handle, *each, token);
        if (error == 0) return socket;
    }
    throw SocketException(error);
}

TcpSocket::~TcpSocket() { ::close(_handle); }

bool TcpSocket::Receive(std::span<uint8_t> buffer) {
    while (!buffer.empty() && !_isReceivingOver) {
        const ssize_t received = ::recv(_handle, buffer.data(), buffer.size(), MSG_WAITALL);
        if (received > 0) {
            buffer = buffer.subspan(static_cast<size_t>(received));
        } else if (received == 0) {
            if (!_isReceivingOver) _isConnected = false;
            return false;
        } else if (errno != EINTR) {
            DisconnectAndThrow(errno);
        }
    }
    return buffer.empty();
}

// Shutting down the receiving direction wakes the receiving thread.
void TcpSocket::StopReceiving() noexcept {
    _isReceivingOver = true;
    ::shutdown(_handle, SHUT_RD);
}

// The socket stays in blocking mode, because the receiving thread relies on it. MSG_DONTWAIT applies only to a single
// call.
void TcpSocket::Send(std::span<const uint8_t> message) {
    while (!message.empty()) {
        const ssize_t sent = ::send(_handle, message.data(), message.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
        if (sent >= 0)
            message = message.subspan(static_cast<size_t>(sent));
        else if (errno == EAGAIN || errno == EWOULDBLOCK) {
            if (!WaitUntilWritable(_handle, SendTimeout)) DisconnectAndThrow(ETIMEDOUT);
        } else if (errno != EINTR)
            DisconnectAndThrow(errno);
    }
}

bool TcpSocket::CanSendImmediately() const noexcept { return WaitUntilWritable(_handle, TimeSpan::Zero); }

void TcpSocket::Disconnect() {
    _isConnected = false;
    if (::shutdown(_handle, SHUT_RDWR) != 0) throw SocketException(errno);
}

// Ends the connection, because the peer may have received part of a message and would treat the next message as the
// rest of it.
void TcpSocket::DisconnectAndThrow(int32_t error) {
    _isConnected = false;
    ::shutdown(_handle, SHUT_RDWR);
    throw SocketException(error);
}

} // namespace Qz::Multiplayer
