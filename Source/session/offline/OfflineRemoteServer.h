#pragma once
// Keeps the offline server as separate as a real one: it works on a thread of its own, one call at a time, and no other
// code can touch the player's state there. Changes are on the disk before the caller continues, and if the call fails,
// nothing has changed.
//
//     OfflineRemoteServer remote(dataFolder);
//     const SimResult result = co_await remote.EmulateRemotely([&, batch] {
//         SimResult answer(host.RunSimCommands(remote.EncodedGameState(), batch, ""));
//         if (answer.Success()) remote.SetEncodedGameState(answer.Data.As<std::string>());
//         return answer;
//     });
//
// The destructor waits for the running call, so that the next server reads what the call has written.
#include "core/logging/PrefixChannelLogger.h"
#include "core/utilities/ThreadUtil.h"
#include "runtime/tasks/ThreadPool.h"
#include "session/offline/OfflineRemoteState.h"
#include "session/offline/OfflineSharedDataProvider.h"

namespace Brackwen::Client {

class OfflineRemoteServer {
public:
    static constexpr std::string_view THREAD_TAG = "RemoteSimProcessing";

    explicit OfflineRemoteServer(const std::string& dataFolder); // with the player who is stored there

    // `call` may use the functions below. Everything that it refers to must live as long as this object.
    template<class F> Task<std::invoke_result_t<F&>> EmulateRemotely(F call) {
        return _thread.Run([this, call = std::move(call)]() mutable {
            const ThreadUtil::ThreadTag tag{std::string(THREAD_TAG)};
            BeginCall();
            auto answer = call();
            EndCall();
            return answer;
        });
    }
    bool IsWorking() const noexcept { return _thread.IsWorking(); } // a call runs, or waits for its turn
    static bool IsRemoteSimProcessing() { return ThreadUtil::IsTaggedThreadActive(THREAD_TAG); }

    // These throw InvalidOperationException outside a call.
    const std::string& EncodedGameState() const; // empty without a player
    void SetEncodedGameState(std::string state);
    OfflineSharedDataProvider& SharedDocuments();
    const OfflineMessages& Messages() const noexcept { return _messages; }
    void AfterSave(std::function<void()> work); // for work that has to wait until the player's state is stored

private:
    void BeginCall();
    void EndCall();

    const std::string _folder;
    const OfflineMessages _messages;
    std::string _encodedGameState;
    std::optional<OfflineSharedDataProvider> _sharedDocuments;
    std::optional<std::string> _changedGameState; // set if the running call changes the state
    std::vector<std::function<void()>> _afterSave;
    ThreadPool _thread{1}; // destroyed first
};

// Marks the offline server's messages in the log. The program wraps its logger in this one before it starts the server.
class RemoteServerLogger final : public Object, public Utils::IChannelLogger {
public:
    explicit RemoteServerLogger(const Ref<Utils::IChannelLogger>& logger)
        : _here(logger), _there(New<Utils::PrefixChannelLogger>(logger, "OFFLINE REMOTE SIM: ")) {}

    void Log(std::string_view channel, Utils::LoggingLevel level, std::string_view message) override {
        LoggerOfThread().Log(channel, level, message);
    }
    void Log(std::string_view channel, Utils::LoggingLevel level, std::string_view format,
             TextArguments args) override {
        LoggerOfThread().Log(channel, level, format, args);
    }

private:
    IChannelLogger& LoggerOfThread() const { return *(OfflineRemoteServer::IsRemoteSimProcessing() ? _there : _here); }

    const Ref<IChannelLogger> _here, _there;
};

} // namespace Brackwen::Client
