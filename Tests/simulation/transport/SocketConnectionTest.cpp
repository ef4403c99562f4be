#include "simulation/transport/SocketConnection.h"

#include "serialization/Markup.h"
#include "simulation/transport/PerfMetric.h"

#include <gmock/gmock.h>

#include <cerrno>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Qz::Multiplayer {

struct TestMove {
    std::string name;
    std::string rest;
    static void Describe(DescriptionOf<TestMove>& type);
};
QZ_SERIALIZED_RECORD(TestMove, name, rest)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr auto cTimeout = std::chrono::minutes(2); // long enough for a heavily loaded machine

// Collects the messages and errors from the receiver threads, so that the test can wait for them.
class Inbox {
public:
    void Add(std::string entry) {
        std::lock_guard lock(_mutex);
        _entries.push_back(std::move(entry));
        _changed.notify_all();
    }
    // Waits for at least `count` entries, then returns all entries.
    std::vector<std::string> Await(size_t count) {
        std::unique_lock lock(_mutex);
        _changed.wait_for(lock, cTimeout, [&] { return _entries.size() >= count; });
        return _entries;
    }

private:
    std::mutex _mutex;
    std::condition_variable _changed;
    std::vector<std::string> _entries;
};

bool Eventually(const std::function<bool()>& condition) {
    for (const auto end = std::chrono::steady_clock::now() + cTimeout; !condition();) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

std::string Describe(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const Exception& known) {
        std::string text;
        for (const auto& [key, value] : known.Data())
            if (key != "encoded_data") text += value + ";";
        return text;
    }
}

class SocketConnectionTest : public testing::Test {
protected:
    SocketConnectionTest() {
        const int listener = ::socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t length = sizeof address;
        EXPECT_EQ(::bind(listener, reinterpret_cast<sockaddr*>(&address), length), 0);
        EXPECT_EQ(::listen(listener, 1), 0);
        EXPECT_EQ(::getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length), 0);
        here = TcpSocket::Connect("127.0.0.1", ntohs(address.sin_port));
        thereHandle = ::accept(listener, nullptr, nullptr);
        there = New<TcpSocket>(thereHandle);
        ::close(listener);
    }
    // Waits for the connections' threads, because they may write to the inboxes even after a connection was dropped.
    void TearDown() override {
        for (const WeakRef<SocketConnection>& connection : _connections)
            EXPECT_TRUE(Eventually([&] { return !connection.IsAlive(); }));
    }

    Ref<SocketConnection> Connect(const Ref<TcpSocket>& socket, Inbox& inbox) {
        const auto connection = New<SocketConnection>(
            socket,
            [&inbox](SocketConnection&, const Value& value) {
                const auto move = value.As<TestMove>();
                if (move.name == "broken") throw FormatException("a broken move");
                inbox.Add(move.name);
            },
            SocketConnectionOptions{.handleError = [&inbox](const auto& failure) { inbox.Add(Describe(failure)); }});
        _connections.push_back(connection);
        return connection;
    }
    Ref<SocketConnection> Start(const Ref<TcpSocket>& socket, Inbox& inbox) {
        Ref<SocketConnection> connection = Connect(socket, inbox);
        connection->Start();
        return connection;
    }

    Inbox inboxHere, inboxThere;
    Ref<TcpSocket> here, there;
    int thereHandle;

private:
    std::vector<WeakRef<SocketConnection>> _connections;
};

TEST_F(SocketConnectionTest, ReceivesFurtherMessagesAfterACallbackThrows) {
    const auto client = Start(here, inboxHere), server = Start(there, inboxThere);
    client->SetID("client");
    client->Send(TestMove{"hello", "hello"});
    client->Send(nullptr);
    client->Send(TestMove{"hello", "hello"}); // serialized in full, without references to the first message
    EXPECT_THAT(inboxThere.Await(2), ElementsAre("hello", "hello"));
    server->Send(TestMove{"broken"});
    EXPECT_TRUE(server->Connected());
    server->Send(TestMove{"welcome"});
    EXPECT_THAT(inboxHere.Await(2), ElementsAre("client;Qz.Multiplayer.TestMove;DATA RECEIVE EXCEPTION;", "welcome"));
}

TEST_F(SocketConnectionTest, ReceivedValuesUpdateTheState) {
    using Counting = SocketConnectionOf<int32_t>;
    const auto counter = New<Counting>(
        here, 5, [](Counting&, int32_t state, const Value& value) { return state + value.As<int32_t>(); });
    counter->Start();
    const auto server = Start(there, inboxThere);
    server->Send(int32_t{2});
    server->Send(int32_t{3});
    EXPECT_TRUE(Eventually([&] { return counter->State() == 10; }));
}

TEST_F(SocketConnectionTest, SendsSerializedValuesWithoutExtraBytes) {
    const auto client = Start(here, inboxHere);
    EXPECT_TRUE(client->Connected());
    const TestMove move{"hello", "hello"};
    client->Send(move);
    Serialization::SerializationContext context;
    Serialization::Writer writer(context);
    writer.Serialize(move);
    std::vector<uint8_t> expected(4, 0xFF), received(4 + writer.Bytes().size());
    expected.insert(expected.end(), writer.Bytes().begin(), writer.Bytes().end());
    EXPECT_TRUE(there->Receive(received));
    EXPECT_EQ(received, expected);
}

TEST_F(SocketConnectionTest, ClosingByThePeerEndsTheConnectionWithoutAnError) {
    const auto client = Start(here, inboxHere);
    there->Disconnect();
    EXPECT_TRUE(Eventually([&] { return !client->Connected(); }));
    client->Send(TestMove{"too late"});
    client->Disconnect();
    EXPECT_THAT(inboxHere.Await(0), IsEmpty());
}

class Metrics final : public Object, public IPerfMetricWriter {
public:
    void Write(std::string_view name, std::string_view m1, std::string_view m2, std::string_view, std::string_view,
               int64_t value) override {
        inbox.Add(std::string(name) + ";" + std::string(m1) + ";" + std::string(m2) + ";" + std::to_string(value));
    }
    Inbox inbox;
};

TEST_F(SocketConnectionTest, AResetByThePeerIsReported) {
    const auto metrics = New<Metrics>();
    PerfMetric::Writer = metrics;
    const auto client = Start(here, inboxHere);
    const linger resetOnClose{1, 0}; // closing the socket sends a reset, as if the peer had crashed
    ::setsockopt(thereHandle, SOL_SOCKET, SO_LINGER, &resetOnClose, sizeof resetOnClose);
    there = {};
    const std::string code = std::to_string(ECONNRESET);
    EXPECT_THAT(inboxHere.Await(1), ElementsAre("_UNNAMED_SOCKET_;" + code + ";SOCKET EXCEPTION;"));
    EXPECT_TRUE(Eventually([&] { return !client->Connected(); }));
    EXPECT_THAT(metrics->inbox.Await(1),
                ElementsAre("SocketConnectionException;Qz.Multiplayer.SocketException;" + code + ";1"));
    PerfMetric::Writer = {};
}

TEST_F(SocketConnectionTest, ASlowPeerGetsWholeMessagesOrNone) {
    const auto server = Start(there, inboxThere);
    const auto client = Connect(here, inboxHere); // not started, so it doesn't read yet
    const int small = 1 << 14;                    // send buffer size in bytes; the default may be several megabytes
    ::setsockopt(thereHandle, SOL_SOCKET, SO_SNDBUF, &small, sizeof small);
    there->SendTimeout = TimeSpan::FromMilliseconds(50);
    const std::string large(1 << 14, 'x');
    std::vector<std::string> whole;
    for (int32_t next = 0; there->Connected(); ++next) {
        EXPECT_TRUE(server->Connected()); // a slow peer stays connected, and Connected() doesn't block
        server->Send(TestMove{std::to_string(next), large});
        if (there->Connected()) whole.push_back(std::to_string(next));
    }
    EXPECT_GT(whole.size(), 1);

    client->Start();
    EXPECT_TRUE(Eventually([&] { return !here->Connected(); })); // all data has been read
    EXPECT_EQ(inboxHere.Await(0), whole);
}

TEST_F(SocketConnectionTest, RejectsMessagesThatAnnounceAHugeLength) {
    const auto client = Start(here, inboxHere);
    there->Send(std::vector<uint8_t>{0xFF, 0xFF, 0xFF, 0x7F});
    EXPECT_THAT(inboxHere.Await(1), ElementsAre("_UNNAMED_SOCKET_;EXCEPTION;"));
    EXPECT_TRUE(Eventually([&] { return !client->Connected(); }));
}

TEST_F(SocketConnectionTest, StopEndsReceivingButNotSending) {
    const auto client = Start(here, inboxHere);
    client->Stop();
    EXPECT_TRUE(Eventually([&] { return !client->Connected(); }));
    const auto server = Start(there, inboxThere);
    client->Send(TestMove{"last words"});
    EXPECT_THAT(inboxThere.Await(1), ElementsAre("last words"));
}

TEST_F(SocketConnectionTest, ACallbackMayStopAndDropTheConnection) {
    Ref<SocketConnection> client = New<SocketConnection>(here, [&](SocketConnection& connection, const Value&) {
        connection.Stop();
        client = {};
        inboxHere.Add("dropped");
    });
    client->Start();
    here = {};
    const auto server = Start(there, inboxThere);
    server->Send(TestMove{"go away"});
    EXPECT_THAT(inboxHere.Await(1), ElementsAre("dropped"));
    EXPECT_TRUE(Eventually([&] { return !server->Connected(); }));
}

TEST(TcpSocketTest, ConnectThrowsIfItFailsOrIsCancelled) {
    EXPECT_THROW(TcpSocket::Connect("127.0.0.1", 1), SocketException);
    EXPECT_THROW(TcpSocket::Connect("no such address", 1), SocketException);
    CancellationTokenSource ended;
    ended.Cancel();
    EXPECT_THROW(TcpSocket::Connect("127.0.0.1", 1, ended.GetToken()), OperationCanceledException);
}

} // namespace
} // namespace Qz::Multiplayer
