#include "endtoend/ServerProcess.h"

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <system_error>
#include <vector>

#include <fcntl.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace EndToEnd {

static void Require(bool isDone, int error) {
    if (!isDone) throw IOException("The server doesn't start: " + std::generic_category().message(error));
}

Connection::Connection(int socket)
    : _in(::fdopen(socket, "r"), &std::fclose), _out(::fdopen(::fcntl(socket, F_DUPFD_CLOEXEC, 0), "w"), &std::fclose) {
}

void Connection::Send(const JsonObject& message) {
    const std::string line = JsonValue(message).ToJson() + '\n';
    std::fwrite(line.data(), 1, line.size(), _out.get());
    std::fflush(_out.get());
}

std::optional<JsonObject> Connection::Receive() {
    char* line = nullptr;
    size_t capacity = 0;
    const ssize_t length = ::getline(&line, &capacity, _in.get());
    const std::unique_ptr<char, void (*)(void*)> owner(line, &std::free);
    if (length <= 0) return {};
    return JsonValue::Parse({line, static_cast<size_t>(length)}).As<JsonObject>();
}

ServerProcess::ServerProcess(Build build, std::string_view name) {
    ::signal(SIGPIPE, SIG_IGN); // if the server has exited, Call() throws instead of ending this process
    const char* const chosen = std::getenv("QZ_TOWN_SERVER");
    const std::filesystem::path neighbour = chosen ? chosen : std::filesystem::read_symlink("/proc/self/exe");
    const std::string program = std::filesystem::path(neighbour).replace_filename(name);
    int sockets[2];
    const bool isConnected = ::socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, sockets) == 0;
    Require(isConnected, errno);
    _connection.emplace(sockets[0]);
    posix_spawn_file_actions_t actions;
    ::posix_spawn_file_actions_init(&actions);
    ::posix_spawn_file_actions_adddup2(&actions, sockets[1], STDIN_FILENO);
    char nextBuild[] = "next-build";
    char* const arguments[] = {const_cast<char*>(program.c_str()), build == Build::Next ? nextBuild : nullptr, nullptr};
    // The server's locale and time zone differ from the client's, because the results must not depend on them.
    char language[] = "LC_ALL=de_DE.UTF-8", zone[] = "TZ=IST-5:30";
    std::vector<char*> environment{language, zone}; // if a variable is set twice, the first value is used
    for (char** variable = environ; *variable; ++variable) environment.push_back(*variable);
    environment.push_back(nullptr);
    const int error = ::posix_spawn(&_process, program.c_str(), &actions, nullptr, arguments, environment.data());
    ::posix_spawn_file_actions_destroy(&actions);
    ::close(sockets[1]);
    Require(error == 0, error);
}

ServerProcess::~ServerProcess() {
    _connection.reset(); // closes the connection, so that the server exits
    ::waitpid(_process, nullptr, 0);
}

JsonObject ServerProcess::Call(const JsonObject& request) {
    _connection->Send(request);
    std::optional<JsonObject> answer = _connection->Receive();
    if (!answer) throw IOException("The server ended without an answer.");
    if (const auto* error = (*answer)["error"].TryAs<std::string>()) throw ServerException(*error);
    return std::move(*answer);
}

} // namespace EndToEnd
