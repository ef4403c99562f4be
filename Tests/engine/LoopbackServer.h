#pragma once
// A web server for tests. It only accepts connections from the same machine.
//
//     LoopbackServer server([](const LoopbackServer::Request& request) { return LoopbackServer::Answer(200, "hello"); });
//     http.StartRequest({.Url = server.Url() + "/now"});
//
// The function is called on the server's thread, for one request at a time. If it returns an empty string, the server
// closes the connection. Clients that pause for several seconds, and invalid or very large requests, get no answer
// either.
#include "runtime/collections/Dictionary.h"
#include "runtime/text/Strings.h"

#include <arpa/inet.h>
#include <atomic>
#include <charconv>
#include <chrono>
#include <cstdlib>
#include <functional>
#include <netinet/in.h>
#include <optional>
#include <poll.h>
#include <string>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace Qz::Engine::Testing {

// Decodes URL escapes: "Ann%20Lee" becomes "Ann Lee". Invalid escapes are left as they are.
inline std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        int character = 0;
        const char* const digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(digits, digits + 2, character, 16).ptr == digits + 2) {
            plain += static_cast<char>(character);
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

class LoopbackServer {
public:
    using Form = Dictionary<std::string, std::string>;
    struct Request {
        std::string Line, Headers, Content; // Line is the request line, such as "POST /now HTTP/1.1"

        std::string Target() const { return std::string(Split(Line, ' ')[1]); } // such as "/now"
        Form Fields() const {                                                   // the fields of a submitted form
            Form fields;
            for (const std::string_view field : Split(Content, '&')) {
                const size_t end = std::min(field.find('='), field.size());
                fields[std::string(field.substr(0, end))] = Unescape(field.substr(std::min(end + 1, field.size())));
            }
            return fields;
        }
    };
    using Reply = std::function<std::string(const Request&)>;

    static std::string Answer(int code, const std::string& content, const std::string& headers = {}) {
        return "HTTP/1.1 " + std::to_string(code) + " x\r\nContent-Length: " + std::to_string(content.size()) +
               "\r\nConnection: close\r\n" + headers + "\r\n" + content;
    }

    // Listens on `wantedPort` if it is free, otherwise on any free port.
    explicit LoopbackServer(Reply reply, int wantedPort = 0) : _reply(std::move(reply)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = ::htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        const int isReused = 1; // allows the port to be reused while old connections to it are closing
        ::setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &isReused, sizeof isReused);
        for (const int port : {wantedPort, 0}) {
            address.sin_port = ::htons(static_cast<uint16_t>(port));
            if (::bind(_socket, reinterpret_cast<sockaddr*>(&address), size) == 0) break;
        }
        ::listen(_socket, SOMAXCONN);
        ::getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        _port = ::ntohs(address.sin_port);
        _url = "http://127.0.0.1:" + std::to_string(_port);
        _thread = std::thread([this] { Serve(); });
    }
    ~LoopbackServer() { // answers the requests that have already been sent
        _isClosing = true;
        ::eventfd_write(_wake, 1);
        _thread.join();
        ::close(_wake);
        ::close(_socket);
    }

    const std::string& Url() const { return _url; }
    int Port() const { return _port; }

private:
    static constexpr size_t cMaxBytes = 64 << 20, cMaxHeadBytes = 64 << 10; // limits for a request and its headers
    static constexpr std::chrono::seconds cTimeout{10};
    static constexpr int cMaxWait = 1000, cClosingWait = 50; // milliseconds

    struct Client {
        int Socket;
        std::string Received;
        std::chrono::steady_clock::time_point LastProgress = std::chrono::steady_clock::now();
        std::string Answer = {};
        size_t BytesSent = 0; // how much of the answer has been sent
    };

    // Serves all clients on one thread. An idle client doesn't block the others.
    void Serve() {
        std::vector<Client> clients;
        for (;;) {
            const bool isClosing = _isClosing;
            std::vector<pollfd> sockets{{_socket, POLLIN, 0}, {isClosing ? -1 : _wake, POLLIN, 0}};
            for (const Client& client : clients)
                sockets.push_back({client.Socket, static_cast<short>(client.Answer.empty() ? POLLIN : POLLOUT), 0});
            if (::poll(sockets.data(), sockets.size(), isClosing ? cClosingWait : cMaxWait) == 0 && isClosing) break;
            size_t index = 1;
            std::erase_if(clients, [&](Client& client) {
                const bool isDone = sockets[++index].revents == 0
                                        ? std::chrono::steady_clock::now() - client.LastProgress > cTimeout
                                        : (client.Answer.empty() ? Receive(client) : SendAnswer(client));
                if (isDone) ::close(client.Socket);
                return isDone;
            });
            if (sockets[0].revents == 0) continue;
            const int client = ::accept(_socket, nullptr, nullptr);
            if (client >= 0) clients.push_back({client, {}}); // accept fails if there are too many connections
        }
        for (const Client& client : clients) ::close(client.Socket);
    }
    // Returns true if the connection can be closed, because the answer has been sent, the client has disconnected, or
    // the request is invalid.
    bool Receive(Client& client) const {
        char buffer[1 << 16];
        const ssize_t size = ::recv(client.Socket, buffer, sizeof buffer, MSG_DONTWAIT);
        if (size <= 0) return true;
        client.Received.append(buffer, static_cast<size_t>(size));
        const std::optional<Request> request = ParseRequest(client.Received);
        if (!request) return false;
        if (!request->Line.empty()) client.Answer = _reply(*request);
        return SendAnswer(client);
    }
    static bool SendAnswer(Client& client) {
        const std::string_view rest = std::string_view(client.Answer).substr(client.BytesSent);
        const ssize_t part = ::send(client.Socket, rest.data(), rest.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
        if (part < 0) return errno != EAGAIN;
        client.LastProgress = std::chrono::steady_clock::now();
        return (client.BytesSent += static_cast<size_t>(part)) == client.Answer.size();
    }
    // Returns nullopt if the request is still incomplete, and a request with an empty Line if it is invalid.
    static std::optional<Request> ParseRequest(const std::string& text) {
        const size_t end = text.find("\r\n\r\n"), head = end + 4, line = text.find("\r\n");
        if (text.size() > (end == text.npos ? cMaxHeadBytes : cMaxBytes)) return Request();
        if (end == text.npos) return std::nullopt;
        const size_t field = ToLower(text.substr(0, head)).find("content-length:");
        const size_t length = field < head ? std::strtoul(text.c_str() + field + 15, nullptr, 10) : 0;
        if (length > cMaxBytes || Split(text.substr(0, line), ' ').size() != 3) return Request();
        if (text.size() < head + length) return std::nullopt;
        return Request{text.substr(0, line), text.substr(line + 2, head - line - 2), text.substr(head)};
    }

    const Reply _reply;
    const int _socket = ::socket(AF_INET, SOCK_STREAM, 0), _wake = ::eventfd(0, 0);
    std::atomic<bool> _isClosing = false;
    int _port = 0;
    std::string _url;
    std::thread _thread;
};

} // namespace Qz::Engine::Testing
