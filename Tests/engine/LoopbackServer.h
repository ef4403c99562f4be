#pragma once
// A web server of the test, on this machine alone.
//
//     LoopbackServer server([](const LoopbackServer::Request& request) { return LoopbackServer::Answer(200, "hello"); });
//     http.StartRequest({.Url = server.Url() + "/now"});
//
// The function runs on the server's thread, for one request after the other. An empty answer hangs up. Whoever sends
// something that is no request, or too much, or nothing for some seconds, gets none.
#include "runtime/collections/Dictionary.h"
#include "runtime/text/Strings.h"

#include <arpa/inet.h>
#include <charconv>
#include <cstdlib>
#include <functional>
#include <netinet/in.h>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace Qz::Engine::Testing {

// "Ann%20Lee": "Ann Lee". What is no escape stays.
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
        std::string Line, Headers, Content; // "POST /now HTTP/1.1"

        std::string Target() const { return std::string(Split(Line, ' ')[1]); } // "/now"
        Form Fields() const {                                                   // of a form that was sent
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

    // The port is the wanted one, if that is free.
    explicit LoopbackServer(Reply reply, int wantedPort = 0) : _reply(std::move(reply)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = ::htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        const int isReused = 1; // though connections to its last owner may still linger
        ::setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &isReused, sizeof isReused);
        for (const int port : {wantedPort, 0}) {
            address.sin_port = ::htons(static_cast<uint16_t>(port));
            if (::bind(_socket, reinterpret_cast<sockaddr*>(&address), size) == 0) break;
        }
        ::listen(_socket, 16);
        ::getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        _port = ::ntohs(address.sin_port);
        _url = "http://127.0.0.1:" + std::to_string(_port);
        _thread = std::thread([this] { Serve(); });
    }
    ~LoopbackServer() {
        ::shutdown(_socket, SHUT_RDWR);
        _thread.join();
        ::close(_socket);
    }

    const std::string& Url() const { return _url; }
    int Port() const { return _port; }

private:
    static constexpr size_t cMostBytes = 64 << 20; // of a request

    void Serve() {
        for (int client; (client = ::accept(_socket, nullptr, nullptr)) >= 0; ::close(client)) {
            const Request request = Read(client);
            const std::string answer = request.Line.empty() ? "" : _reply(request);
            for (size_t sent = 0; sent < answer.size();) {
                const ssize_t part = ::send(client, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
                if (part <= 0) break;
                sent += static_cast<size_t>(part);
            }
        }
    }
    static Request Read(int client) {
        const timeval patience{.tv_sec = 10, .tv_usec = 0}; // or one who says nothing would keep all others waiting
        ::setsockopt(client, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        std::string text;
        size_t head = 0, length = 0;
        char buffer[4096];
        while (head == 0 || text.size() < head + length) {
            const ssize_t part = ::recv(client, buffer, sizeof buffer, 0);
            if (part <= 0) return {}; // it was given up
            text.append(buffer, static_cast<size_t>(part));
            if (text.size() > cMostBytes) return {};
            const size_t end = text.find("\r\n\r\n");
            if (head != 0 || end == text.npos) continue;
            head = end + 4;
            const size_t field = ToLower(text.substr(0, head)).find("content-length:");
            if (field != text.npos) length = std::strtoul(text.c_str() + field + 15, nullptr, 10);
            if (length > cMostBytes) return {};
        }
        const size_t line = text.find("\r\n");
        if (Split(text.substr(0, line), ' ').size() != 3) return {};
        return {text.substr(0, line), text.substr(line + 2, head - line - 2), text.substr(head)};
    }

    const Reply _reply;
    const int _socket = ::socket(AF_INET, SOCK_STREAM, 0);
    int _port = 0;
    std::string _url;
    std::thread _thread;
};

} // namespace Qz::Engine::Testing
