#pragma once
// A connection turns a socket into a two-way stream of values. Everything that can be stored can be sent.
//
//     auto connection = New<SocketConnection>(socket, [](SocketConnection& from, const Value& value) { … });
//     connection->Start();                            // from now on it receives, on a thread of its own
//     connection->Send(New<Handshake>(player));       // from any thread
//     if (!connection->Connected()) Reconnect();
//     connection->Disconnect();
//
// A derived class calls Start when its construction is complete. SocketConnectionOf<TState> keeps a state that each
// received value may replace.
//
// All callbacks are called on the receiving thread, and so are the hooks of `cache`, which says how values are read and
// written. They may only touch what is safe to use from there. A connection is closed when nothing holds a Ref to it
// any more.
//
// On the wire a message is a single value as the serializer writes it, and nothing else. An empty value, which is four
// bytes of ones, only shows that the connection is still open.
#include "serialization/binary/Writer.h"
#include "simulation/transport/TcpSocket.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace Qz::Multiplayer {

struct SocketConnectionOptions {
    Ref<Serialization::TypeHandler::Cache> cache; // without one, values are read and written as their types say
    std::function<void(const std::string&)> handleLog;
    // Gets an Exception whose data has the "connection", the "type" and more.
    std::function<void(const std::exception_ptr&)> handleError;
    int32_t mostBytesAtOnce = 64 << 20; // the longest message that is accepted; a longer one ends the connection
    bool limitsReferences = false;      // for messages from untrusted peers: see SerializationContext
};

class SocketConnection : public Object {
public:
    static constexpr std::string_view LogChannel = "SocketConnection";

    using Receive = std::function<void(SocketConnection& connection, const Value& value)>;

    SocketConnection(Ref<TcpSocket> socket, Receive receive, SocketConnectionOptions options = {});
    ~SocketConnection() override;

    void Start();
    void Stop(); // ends receiving only, and waits a short while for a callback that is running
    void Disconnect();

    // A failure to send is logged. It ends the connection if the peer may have got a part of the message.
    void Send(const Value& data);
    // Checks the connection by sending an empty value. Once receiving has ended, the result is always false.
    bool Connected();

    std::string ID() const; // names the connection in logs and failures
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
    const Receive _receive;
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
    // Receives a value in the current state, and returns the new state.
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
        std::swap(_state, state); // the old one is destroyed without the lock
    }

private:
    TState _state;
};

} // namespace Qz::Multiplayer
