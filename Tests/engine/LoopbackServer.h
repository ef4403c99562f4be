#pragma once
// A web server of the test, on this machine alone.
//
//     LoopbackServer server([](const LoopbackServer::Request& request) { return LoopbackServer::Answer(200, "hello"); });
//     http.StartRequest({.Url = server.Url() + "/now"});
//
// The function runs on the server's thread, for one request after the other. An empty answer hangs up.
#include "runtime/collections/Dictionary.h"
#include "runtime/text/Strings.h"

#include <arpa/inet.h>
#include <functional>
#include <netinet/in.h>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace Qz::Engine::Testing {

// "Ann%20Lee": "Ann Lee"
inline std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] == '%')
            plain +=
                static_cast<char>(std::stoi(std::string(text.substr(std::exchange(i, i + 2) + 1, 2)), nullptr, 16));
        else
            plain += text[i];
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

    explicit LoopbackServer(Reply reply) : _reply(std::move(reply)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = ::htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        ::bind(_socket, reinterpret_cast<sockaddr*>(&address), size);
        ::listen(_socket, 16);
        ::getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        _url = "http://127.0.0.1:" + std::to_string(::ntohs(address.sin_port));
        _thread = std::thread([this] { Serve(); });
    }
    ~LoopbackServer() {
        ::shutdown(_socket, SHUT_RDWR);
        _thread.join();
        ::close(_socket);
    }

    const std::string& Url() const { return _url; }

private:
    void Serve() {
        for (int client; (client = ::accept(_socket, nullptr, nullptr)) >= 0; ::close(client)) {
            const std::string answer = _reply(Read(client));
            for (size_t sent = 0; sent < answer.size();) {
                const ssize_t part = ::send(client, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
                if (part <= 0) break;
                sent += static_cast<size_t>(part);
            }
        }
    }
    static Request Read(int client) {
        std::string text;
        size_t head = 0, length = 0;
        char buffer[4096];
        while (head == 0 || text.size() < head + length) {
            const ssize_t part = ::recv(client, buffer, sizeof buffer, 0);
            if (part <= 0) break;
            text.append(buffer, static_cast<size_t>(part));
            const size_t end = text.find("\r\n\r\n");
            if (head != 0 || end == text.npos) continue;
            head = end + 4;
            const size_t field = ToLower(text.substr(0, head)).find("content-length:");
            if (field != text.npos) length = std::stoul(text.substr(field + 15));
        }
        if (head == 0) return {}; // it was given up
        const size_t line = text.find("\r\n");
        return {text.substr(0, line), text.substr(line + 2, head - line - 2), text.substr(head)};
    }

    const Reply _reply;
    const int _socket = ::socket(AF_INET, SOCK_STREAM, 0);
    std::string _url;
    std::thread _thread;
};

} // namespace Qz::Engine::Testing
