#pragma once
// Keeps the offline server separate from the client, like a real one. It runs on its own thread, one call at a time,
// and only these calls can access the player's state. Each call is a transaction: its changes are on disk before the
// caller continues, and are discarded if it throws.
//
//     OfflineRemoteServer remote(dataFolder);
//     const SimResult result = co_await remote.EmulateRemotely([&, batch] {
//         SimResult answer(host.RunSimCommands(remote.EncodedGameState(), batch, ""));
//         if (answer.Success()) remote.SetEncodedGameState(answer.Data.As<std::string>());
//         return answer;
//     });
//
// The destructor waits for the running call, so that the next server reads the state that this call has written.
#include "core/logging/PrefixChannelLogger.h"
#include "core/utilities/ThreadUtil.h"
#include "runtime/tasks/ThreadPool.h"
#include "session/offline/OfflineRemoteState.h"
#include "session/offline/OfflineSharedDataProvider.h"

namespace Brackwen::Client {

class OfflineRemoteServer {
public:
    static constexpr std::string_view THREAD_TAG = "RemoteSimProcessing";

    explicit OfflineRemoteServer(const std::string& dataFolder); // loads the player stored in this folder

    // `call` may use the functions below. Everything it refers to must live as long as this object.
    template<class F> Task<std::invoke_result_t<F&>> EmulateRemotely(F call) {
        return _thread.Run([this, call = std::move(call)]() mutable {
            const ThreadUtil::ThreadTag tag{std::string(THREAD_TAG)};
            BeginCall();
            auto answer = call();
            EndCall();
            return answer;
        });
    }
    bool IsWorking() const noexcept { return _thread.IsWorking(); } // whether a call is running or queued
    static bool IsRemoteSimProcessing() { return ThreadUtil::IsTaggedThreadActive(THREAD_TAG); }

    // Outside a call, all of these functions except Messages() throw InvalidOperationException.
    const std::string& EncodedGameState() const; // empty if there is no player yet
    void SetEncodedGameState(std::string state);
    OfflineSharedDataProvider& SharedDocuments();
    const OfflineMessages& Messages() const noexcept { return _messages; }
    void AfterSave(std::function<void()> work); // runs `work` once the player's state has been stored

private:
    void BeginCall();
    void EndCall();

    const std::string _folder;
    const OfflineMessages _messages;
    std::string _encodedGameState;
    std::optional<OfflineSharedDataProvider> _sharedDocuments;
    std::optional<std::string> _changedGameState; // set once the running call has changed the state
    std::vector<std::function<void()>> _afterSave;
    ThreadPool _thread{1}; // destroyed first, because a running call uses the other members
};

// Adds a prefix to the offline server's log messages. The program wraps its logger in a RemoteServerLogger before it
// starts the server.
class RemoteServerLogger final : public Object, public Utils::IChannelLogger {
public:
    explicit RemoteServerLogger(const Ref<Utils::IChannelLogger>& logger)
        : _clientLogger(logger), _serverLogger(New<Utils::PrefixChannelLogger>(logger, "OFFLINE REMOTE SIM: ")) {}

    void Log(std::string_view channel, Utils::LoggingLevel level, std::string_view message) override {
        LoggerOfThread().Log(channel, level, message);
    }
    void Log(std::string_view channel, Utils::LoggingLevel level, std::string_view format,
             TextArguments args) override {
        LoggerOfThread().Log(channel, level, format, args);
    }

private:
    IChannelLogger& LoggerOfThread() const {
        return *(OfflineRemoteServer::IsRemoteSimProcessing() ? _serverLogger : _clientLogger);
    }

    const Ref<IChannelLogger> _clientLogger, _serverLogger;
};

} // namespace Brackwen::Client
