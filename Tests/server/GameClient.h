#pragma once
// A player's game without screens or a network connection. It keeps the state in memory, applies commands immediately,
// and collects them for the server.
//
//     GameClient client(service.StateOf("42"));
//     client.Do(New<IncreaseChipsCmd>(1000));
//     answer = service.Send("42", client.TakeBatch());
//     EXPECT_EQ(answer["response"]["state_data"].As<JsonArray>()[0], client.State());
#include "game/SharedSim.h"
#include "runtime/time/SystemClock.h"
#include "server/ContentVersions.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace Brackwen::Server {

class GameClient {
public:
    static constexpr std::string_view cContent = "S"; // hash that identifies the compiled content

    explicit GameClient(const std::string& state, const IClock& clock = RealClock()) : GameClient(clock) {
        Load(state);
    }
    void Load(const std::string& state); // replaces the player's state, and drops unsent commands
    // Adds a content patch with the given files, by name.
    void AddPatch(const std::string& hash, const JsonObject& files);

    void Do(const Ref<ISimCommand>& command); // throws if the command isn't allowed
    bool TryDo(const Ref<ISimCommand>& command);
    bool CanDo(ISimCommand& command);
    bool IsServerFirst(const ISimCommand& command) const;
    // DoAfterServer executes a server-first command after the server has executed it. `send` sends the command to the
    // server, and returns the response.
    using SendBatch = std::function<JsonValue(std::string batch)>;
    void DoAfterServer(const Ref<ISimCommand>& command, const SendBatch& send);
    void UsePatch(const std::string& hash, const SendBatch& send); // switches to the patch during the session
    std::string TakeBatch();
    std::string State() const; // must equal the server's state once the server has applied the same commands
    MetaSimulation& Sim() const { return *_shared.MetaSim->Sim(); }

    Array<Ref<TimeStampedSimCommand>> unsent; // commands for the next batch

private:
    explicit GameClient(const IClock& clock);
    static const IClock& RealClock();
    void Advance();
    Ref<ISimCommandHandler> HandlerOf(const ISimCommand& command) const;

    const IClock& _clock;
    const Ref<GlobalContexts::Env> _environment = New<GlobalContexts::Env>();
    ContentVersions _content{_environment, [] { return std::nullopt; }};
    SharedSim _shared;
    int32_t _batches = 0;
};

} // namespace Brackwen::Server
