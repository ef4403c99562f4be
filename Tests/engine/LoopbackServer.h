#pragma once
// A web server for tests, which only this machine can reach.
//
//     LoopbackServer server([](const LoopbackServer::Request& request) { return LoopbackServer::Answer(200, "hello"); });
//     http.StartRequest({.Url = server.Url() + "/now"});
//
// The function runs on the server's thread, for one request after the other. If it returns an empty string, the server
// hangs up. Clients that don't send a request, send too much, or pause for some seconds get no answer.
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
        std::string Line, Headers, Content; // Line is like "POST /now HTTP/1.1"

        std::string Target() const { return std::string(Split(Line, ' ')[1]); } // "/now"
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

    // Uses the wanted port if it is free, otherwise any other.
    explicit LoopbackServer(Reply reply, int wantedPort = 0) : _reply(std::move(reply)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = ::htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        const int isReused = 1; // the port can be taken while old connections to it linger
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
    ~LoopbackServer() { // requests that were sent by now are still answered
        _isClosing = true;
        ::eventfd_write(_wake, 1);
        _thread.join();
        ::close(_wake);
        ::close(_socket);
    }

    const std::string& Url() const { return _url; }
    int Port() const { return _port; }

private:
    static constexpr size_t cMaxBytes = 64 << 20, cLongestHead = 64 << 10; // limits of a request
    static constexpr std::chrono::seconds cPatience{10};
    static constexpr int cMaxWait = 1000, cLastWait = 50; // milliseconds

    struct Visitor {
        int Socket;
        std::string Sent;
        std::chrono::steady_clock::time_point Came = std::chrono::steady_clock::now();
        std::string Answer = {};
        size_t Told = 0; // the bytes of the answer that were sent
    };

    // A client that doesn't send or read anything doesn't hold up the others.
    void Serve() {
        std::vector<Visitor> visitors;
        for (;;) {
            const bool isClosing = _isClosing;
            std::vector<pollfd> lines{{_socket, POLLIN, 0}, {isClosing ? -1 : _wake, POLLIN, 0}};
            for (const Visitor& visitor : visitors)
                lines.push_back({visitor.Socket, static_cast<short>(visitor.Answer.empty() ? POLLIN : POLLOUT), 0});
            if (::poll(lines.data(), lines.size(), isClosing ? cLastWait : cMaxWait) == 0 && isClosing) break;
            size_t line = 1;
            std::erase_if(visitors, [&](Visitor& visitor) {
                const bool isDone = lines[++line].revents == 0
                                        ? std::chrono::steady_clock::now() - visitor.Came > cPatience
                                        : (visitor.Answer.empty() ? Hear(visitor) : Tell(visitor));
                if (isDone) ::close(visitor.Socket);
                return isDone;
            });
            if (lines[0].revents == 0) continue;
            const int visitor = ::accept(_socket, nullptr, nullptr);
            if (visitor >= 0) visitors.push_back({visitor, {}}); // accept fails if there are too many connections
        }
        for (const Visitor& visitor : visitors) ::close(visitor.Socket);
    }
    // Returns true once the connection can be closed: the answer was sent, the client hung up, or its request is
    // invalid.
    bool Hear(Visitor& visitor) const {
        char buffer[1 << 16];
        const ssize_t size = ::recv(visitor.Socket, buffer, sizeof buffer, MSG_DONTWAIT);
        if (size <= 0) return true;
        visitor.Sent.append(buffer, static_cast<size_t>(size));
        const std::optional<Request> request = Read(visitor.Sent);
        if (!request) return false;
        if (!request->Line.empty()) visitor.Answer = _reply(*request);
        return Tell(visitor);
    }
    static bool Tell(Visitor& visitor) {
        const std::string_view rest = std::string_view(visitor.Answer).substr(visitor.Told);
        const ssize_t part = ::send(visitor.Socket, rest.data(), rest.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
        if (part < 0) return errno != EAGAIN;
        visitor.Came = std::chrono::steady_clock::now();
        return (visitor.Told += static_cast<size_t>(part)) == visitor.Answer.size();
    }
    // Returns nullopt if the request isn't complete yet, and a request without a Line if it is invalid.
    static std::optional<Request> Read(const std::string& text) {
        const size_t end = text.find("\r\n\r\n"), head = end + 4, line = text.find("\r\n");
        if (text.size() > (end == text.npos ? cLongestHead : cMaxBytes)) return Request();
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
