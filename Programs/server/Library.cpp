// The game's server as a shared library. The host process communicates with the players and stores their states.
//
//     auto runSimCommands = (char* (*)(const char*, const char*, const char*))dlsym(library, "RunSimCommands");
//     char* answer = runSimCommands(state, commands, "");
//     …
//     free(answer);
//
// Strings are null-terminated UTF-8. Every call returns an answer, even if its arguments are invalid. Calls are
// thread-safe and run one at a time. Processes may be forked at any time.
#include "runtime/time/SystemClock.h"
#include "server/EntryPoints.h"
#include "server/ServerHost.h"

#include <cstdlib>
#include <iostream>
#include <pthread.h>

using namespace Brackwen::Server;

namespace {

std::string_view TextOf(const char* text) { return text ? text : ""; }

// Returns a copy that the caller must release with free().
char* CopyOf(const std::string& answer) noexcept { return ::strdup(answer.c_str()); }

struct Server {
    Qz::SystemClock clock;
    ServerHost host{clock};
    std::mutex turn;

    static Server& Singleton() {
        static Server sServer;
        return sServer;
    }
};

template<class... Texts> char* Call(std::string (ServerHost::*entry)(Texts...), std::type_identity_t<Texts>... texts) {
    Server& server = Server::Singleton();
    const std::lock_guard turn(server.turn);
    return CopyOf((server.host.*entry)(texts...));
}

} // namespace

// Overrides the function that registers destructors of static objects. The library's static objects are never
// destroyed, because threads of the caller may still use them when the process exits.
extern "C" [[gnu::visibility("hidden")]] int __cxa_atexit(void (*)(void*), void*, void*) noexcept { return 0; }

// Lets the current call end before the process is forked. Otherwise, the new process would wait for it forever.
[[gnu::constructor]] static void AllowForks() {
    static constexpr auto cUnlock = [] { Server::Singleton().turn.unlock(); };
    ::pthread_atfork([] { Server::Singleton().turn.lock(); }, cUnlock, cUnlock);
}

// Flushes the standard streams, because they may contain the caller's output. Normally, the destructor of a static
// object does this, but the library doesn't run such destructors.
[[gnu::destructor]] static void FlushStreams() {
    std::cout.flush();
    std::clog.flush();
}

#define PARAMETERS_0
#define PARAMETERS_1 const char* a
#define PARAMETERS_2 PARAMETERS_1, const char* b
#define PARAMETERS_3 PARAMETERS_2, const char* c
#define PARAMETERS_4 PARAMETERS_3, const char* d
#define TEXTS_0
#define TEXTS_1 , TextOf(a)
#define TEXTS_2 TEXTS_1, TextOf(b)
#define TEXTS_3 TEXTS_2, TextOf(c)
#define TEXTS_4 TEXTS_3, TextOf(d)
#define EXPORT(NAME, COUNT) extern "C" [[gnu::visibility("default")]] char* NAME(PARAMETERS_##COUNT)

#define EXPORT_ENTRY(NAME, COUNT)                                                                                      \
    EXPORT(NAME, COUNT) { return Call(&ServerHost::NAME TEXTS_##COUNT); }
#define EXPORT_UNUSED(NAME, COUNT)                                                                                     \
    EXPORT(NAME, COUNT) { return Call(&ServerHost::NotImplementedYet); }

QZ_SERVER_ENTRY_POINTS(EXPORT_ENTRY)
QZ_SERVER_UNUSED_ENTRY_POINTS(EXPORT_UNUSED)
