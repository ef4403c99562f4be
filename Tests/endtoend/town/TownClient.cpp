#include "endtoend/town/TownClient.h"

#include "serialization/SerializationUtil.h"
#include "simulation/commands/FailureHandlers.h"
#include "simulation/commands/SyncSimUpdateCmd.h"

namespace EndToEnd {

TownClient::TownClient(ManualClock& clock, std::span<const uint8_t> compiledContent, const std::string& patch)
    : content(LoadContent(compiledContent, LoadType::Direct)), game(clock, content), _clock(clock) {
    if (!patch.empty()) PatchContent(_patcher, content, patch);
}

void TownClient::Frame() {
    _clock.Advance(TimeSpan::FromMilliseconds(16));
    AdvanceTo(game.store->Load<Town>()->NextUpdateTime());
}

// The server only advances to the times of commands. If the result depends on the time to which the client has
// advanced, a SyncSimUpdateCmd makes the server stop there, too.
void TownClient::AdvanceTo(SimTime time) {
    const Ref<Town> town = game.store->Load<Town>();
    bool needsSync = false;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(town->EventDispatcher(), [&](const SimRequiresSyncEvent&) { needsSync = true; });
    town->UpdateTo(time);
    if (needsSync) unsentCommands.push_back(New<TimeStampedSimCommand>(time, New<SyncSimUpdateCmd>(), 0, 0));
}

bool TownClient::Execute(const Ref<TownCmd>& command) {
    const Ref<Town> town = game.store->Load<Town>();
    const SimTime now = town->CommandTime();
    AdvanceTo(now);
    const Ref<ISimCommandHandler> handler = game.HandlerOf(*command);
    if (!handler->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton())) return false;
    const int32_t before = town->GetStateHash();
    handler->Handle(*command);
    unsentCommands.push_back(New<TimeStampedSimCommand>(now, command, before, town->GetStateHash()));
    return true;
}

// The simulation advances to the time of the command before the content changes.
void TownClient::UsePatch(const std::string& json) {
    AdvanceTo(game.store->Load<Town>()->CommandTime());
    PatchContent(_patcher, content, json);
    Execute(New<UsePatchCmd>(NameOfPatch(json)));
}

std::string TownClient::TakeBatch() {
    return Serialization::SerializationUtil::SerializeToBase64(
        SimCommandBatch{_clock.UtcNow(), std::exchange(unsentCommands, {}), "", 0});
}

} // namespace EndToEnd
