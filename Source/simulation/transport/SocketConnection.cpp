#include "simulation/transport/SocketConnection.h"

#include "core/logging/QzLogger.h"
#include "runtime/text/Format.h"
#include "runtime/text/Strings.h"
#include "serialization/binary/Reader.h"
#include "simulation/transport/PerfMetric.h"

#include <cxxabi.h>

namespace Qz::Multiplayer {

using Core::QzLogger;
using Serialization::SerializationContext;
using Serialization::TypeHandler;

namespace {

constexpr int32_t cEmptyValue = -1;
constexpr uint8_t cProbe[] = {0xFF, 0xFF, 0xFF, 0xFF}; // an empty value; the peer ignores it
constexpr auto cStopTimeout = std::chrono::milliseconds(500);

// Returns the next message, including its length prefix. Returns an empty message for an empty value, and nullopt if
// the connection has ended.
std::optional<std::vector<uint8_t>> ReceiveMessage(TcpSocket& socket, int32_t maxBytes) {
    int32_t length;
    std::vector<uint8_t> message(sizeof length);
    if (!socket.Receive(message)) return std::nullopt;
    std::memcpy(&length, message.data(), sizeof length);
    if (length == cEmptyValue) return std::vector<uint8_t>();
    if (length < 0 || length > maxBytes) {
        socket.Disconnect(); // the rest of the stream can't be interpreted
        throw Serialization::SerializationException(
            Format("unable to read data of size {0} (max {1})", length, maxBytes));
    }
    // Allocate memory only as data arrives, because the announced length can't be trusted.
    constexpr size_t cFirstPart = 16 << 10;
    const size_t end = sizeof length + static_cast<size_t>(length);
    for (size_t at = sizeof length; at < end; at = message.size()) {
        message.resize(std::min(end, std::max(2 * at, cFirstPart)));
        if (!socket.Receive(std::span(message).subspan(at))) return std::nullopt;
    }
    return message;
}

std::string FullNameOf(const std::exception& failure) {
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(failure).name(), nullptr, nullptr, nullptr), std::free);
    return name ? Replace(name.get(), "::", ".") : typeid(failure).name();
}

} // namespace

SocketConnection::SocketConnection(Ref<TcpSocket> socket, ReceiveCallback receive, SocketConnectionOptions options)
    : _socket(std::move(socket)), _receive(std::move(receive)), _options(std::move(options)),
      _context(_options.cache ? _options.cache : TypeHandler::Cache::Global()) {}

SocketConnection::~SocketConnection() {
    if (!_receiver.joinable()) return;
    _socket->StopReceiving();
    // The receiving thread itself may have released the last reference to the connection.
    if (_receiver.get_id() == std::this_thread::get_id())
        _receiver.detach();
    else
        _receiver.join();
}

void SocketConnection::Start() {
    std::lock_guard lock(_mutex);
    if (_receiver.joinable()) throw InvalidOperationException("The connection was started before.");
    _isReceiving = true;
    _receiver = std::thread([owner = WeakTo(this), socket = _socket, cache = _context.TypeHandlerCache(),
                             maxBytes = _options.maxMessageBytes, limitsReferences = _options.limitsReferences] {
        ReceiveAll(owner, *socket, cache, maxBytes, limitsReferences);
    });
}

void SocketConnection::ReceiveAll(const WeakRef<SocketConnection>& owner, TcpSocket& socket,
                                  const Ref<TypeHandler::Cache>& cache, int32_t maxBytes, bool limitsReferences) {
    // The receiving thread keeps the connection alive during callbacks, but not while it waits for a message.
    try {
        SerializationContext context(cache);
        context.limitsReferences = limitsReferences;
        while (std::optional<std::vector<uint8_t>> message = ReceiveMessage(socket, maxBytes)) {
            if (message->empty()) continue;
            Serialization::Reader reader(context, std::move(*message));
            const Value value = reader.Deserialize<Value>();
            reader.Close();
            const Ref<SocketConnection> connection = owner.Lock();
            if (!connection) return;
            connection->OnReceived(value);
        }
    } catch (...) {
        if (const Ref<SocketConnection> connection = owner.Lock()) connection->OnReceivingFailed();
    }
    if (const Ref<SocketConnection> connection = owner.Lock()) connection->OnReceivingEnded();
}

void SocketConnection::OnReceived(const Value& value) {
    if (_options.handleLog) _options.handleLog("Connection " + ID() + " Received " + GetTypeID(value));
    try {
        _receive(*this, value);
    } catch (...) {
        ReportFailure({{"type", "DATA RECEIVE EXCEPTION"}, {"data", GetTypeID(value)}});
    }
}

void SocketConnection::OnReceivingFailed() {
    constexpr std::string_view cMetric = "SocketConnectionException";
    try {
        throw;
    } catch (const SocketException& failure) {
        const std::string code = std::to_string(failure.NativeErrorCode());
        ReportFailure({{"type", "SOCKET EXCEPTION"}, {"native_error_code", code}});
        PerfMetric::Count(cMetric, 1, FullNameOf(failure), code);
    } catch (const std::exception& failure) {
        ReportFailure({{"type", "EXCEPTION"}});
        PerfMetric::Count(cMetric, 1, FullNameOf(failure));
    }
}

void SocketConnection::OnReceivingEnded() {
    std::lock_guard lock(_mutex);
    _isReceiving = false;
    _receivingEnded.notify_all();
}

// Reports the current exception.
void SocketConnection::ReportFailure(std::initializer_list<std::pair<std::string, std::string>> data) {
    if (!_options.handleError) return;
    const auto report = [&](Exception& failure) {
        failure.Data()["connection"] = ID();
        for (const auto& [key, text] : data) failure.Data()[key] = text;
    };
    std::exception_ptr failure = std::current_exception();
    try {
        throw;
    } catch (Exception& known) {
        report(known);
    } catch (...) {
        Exception known(MessageOf(failure), failure);
        report(known);
        failure = std::make_exception_ptr(std::move(known));
    }
    try {
        _options.handleError(failure);
    } catch (...) {
        QzLogger::LogError(LogChannel, "Connection {0}: the handling of a failure failed: {1}", ID(),
                           MessageOf(std::current_exception()));
    }
}

void SocketConnection::Stop() {
    _socket->StopReceiving();
    std::unique_lock lock(_mutex);
    if (_receiver.get_id() == std::this_thread::get_id()) return; // the thread ends after this callback
    if (_receivingEnded.wait_for(lock, cStopTimeout, [this] { return !_isReceiving; })) return;
    lock.unlock();
    QzLogger::LogWarning(LogChannel, "Connection {0} Stop: unable to end network read thread", ID());
}

void SocketConnection::Disconnect() {
    try {
        _socket->Disconnect();
    } catch (const SocketException& failure) {
        QzLogger::LogVerbose(LogChannel, "Connection {0} Disconnect IGNORED EXCEPTION {1}", ID(), failure.Message());
    }
}

void SocketConnection::Send(const Value& data) {
    std::lock_guard lock(_sending);
    try {
        QzLogger::LogVerbose(LogChannel, "Connection {0} Sending {1}", ID(), GetTypeID(data));
        _writer.Reset();
        _writer.Serialize(data); // serializes everything before the first byte is sent
        _socket->Send(_writer.Bytes());
        if (!_socket->Connected()) QzLogger::LogWarning(LogChannel, "Connection {0} Send socket not connected", ID());
    } catch (...) {
        QzLogger::LogVerbose(LogChannel, "Connection {0} Send IGNORED EXCEPTION {1}", ID(),
                             MessageOf(std::current_exception()));
    }
    // Otherwise, the writer would keep the sent objects alive, and they may refer to this connection.
    _writer.ResetReferenceTracking();
}

bool SocketConnection::Connected() {
    {
        std::lock_guard lock(_mutex);
        if (!_isReceiving) return false;
    }
    const std::unique_lock lock(_sending, std::try_to_lock);
    // No probe is needed while another thread is sending, because that thread will notice if the connection has ended.
    // A peer that is slow to receive still counts as connected.
    if (lock && _socket->CanSendImmediately()) {
        try {
            _socket->Send(cProbe);
        } catch (const SocketException&) {
            return false;
        }
    }
    return _socket->Connected();
}

std::string SocketConnection::ID() const {
    std::lock_guard lock(_mutex);
    return _id;
}

void SocketConnection::SetID(std::string id) {
    std::lock_guard lock(_mutex);
    std::swap(_id, id);
}

std::string SocketConnection::GetTypeID(const Value& value) {
    return value.IsEmpty() ? "(object)null" : value.GetType().FullName();
}

} // namespace Qz::Multiplayer
