#pragma once
// Sends and receives values over a socket. Every value that can be stored can also be sent.
//
//     auto connection = New<SocketConnection>(socket, [](SocketConnection& from, const Value& value) { … });
//     connection->Start();                            // starts to receive, on a separate thread
//     connection->Send(New<Handshake>(player));       // from any thread
//     if (!connection->Connected()) Reconnect();
//     connection->Disconnect();
//
// A derived class must not call Start() before its construction is complete. SocketConnectionOf<TState> also holds a
// state that each received value may replace.
//
// All callbacks run on the receiving thread, and so do the hooks that `cache` uses for reading values. They must only
// use what is safe to use on that thread. A connection is closed when the last Ref to it is released.
//
// On the wire, a message is a single serialized value and nothing else. An empty value is sent as the bytes FF FF FF
// FF. It only checks that the connection is still open.
#include "serialization/binary/Writer.h"
#include "simulation/transport/TcpSocket.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace Qz::Multiplayer {

struct SocketConnectionOptions {
    Ref<Serialization::TypeHandler::Cache> cache; // the global cache is used if this is null
    std::function<void(const std::string&)> handleLog;
    // Receives an Exception. Its Data() contains the "connection", the "type" of the failure, and more.
    std::function<void(const std::exception_ptr&)> handleError;
    int32_t maxMessageBytes = 64 << 20; // maximum length of a message; a longer message ends the connection
    bool limitsReferences = false;      // for messages from untrusted peers: see SerializationContext
};

class SocketConnection : public Object {
public:
    static constexpr std::string_view LogChannel = "SocketConnection";

    using ReceiveCallback = std::function<void(SocketConnection& connection, const Value& value)>;

    SocketConnection(Ref<TcpSocket> socket, ReceiveCallback receive, SocketConnectionOptions options = {});
    ~SocketConnection() override;

    void Start();
    void Stop(); // stops receiving, but not sending; waits briefly for a running callback
    void Disconnect();

    // Sends a value. Failures are logged. If the peer may have received part of the message, a failure also ends the
    // connection.
    void Send(const Value& data);
    // Checks the connection by sending an empty value. Always returns false once receiving has ended.
    bool Connected();

    std::string ID() const; // identifies the connection in logs and errors
    void SetID(std::string id);
    const Ref<TcpSocket>& Socket() const noexcept { return _socket; }

    static std::string GetTypeID(const Value& value);

protected:
    mutable std::mutex _mutex; // guards the members that several threads use

private:
    static void ReceiveAll(const WeakRef<SocketConnection>& owner, TcpSocket& socket,
                           const Ref<Serialization::TypeHandler::Cache>& cache, int32_t maxBytes,
                           bool limitsReferences);
    void OnReceived(const Value& value);
    void OnReceivingFailed();
    void OnReceivingEnded();
    void ReportFailure(std::initializer_list<std::pair<std::string, std::string>> data);

    const Ref<TcpSocket> _socket;
    const ReceiveCallback _receive;
    const SocketConnectionOptions _options;
    std::string _id = "_UNNAMED_SOCKET_";

    std::mutex _sending;
    Serialization::SerializationContext _context; // for sending
    Serialization::Writer _writer{_context};

    std::thread _receiver;
    bool _isReceiving = false;
    std::condition_variable _receivingEnded;
};

template<class TState> class SocketConnectionOf : public SocketConnection {
public:
    // Handles a received value in the current state, and returns the new state.
    using ReceiveInState = std::function<TState(SocketConnectionOf& connection, TState state, const Value& value)>;

    SocketConnectionOf(Ref<TcpSocket> socket, TState state, ReceiveInState receive,
                       SocketConnectionOptions options = {})
        : SocketConnection(
              std::move(socket),
              [this, receive = std::move(receive)](SocketConnection&, const Value& value) {
                  SetState(receive(*this, State(), value));
              },
              std::move(options)),
          _state(std::move(state)) {}

    TState State() const {
        std::lock_guard lock(_mutex);
        return _state;
    }
    void SetState(TState state) {
        std::lock_guard lock(_mutex);
        std::swap(_state, state); // the old state is destroyed after the lock is released
    }

private:
    TState _state;
};

} // namespace Qz::Multiplayer
