#include "slots/network/NetworkController.h"

#include "engine/templates/FieldReader.h"
#include "runtime/time/SystemClock.h"
#include "slots/network/Requests.h"

namespace ZodaDerira2 {

void NetworkController::AddNetworkStrategy(const std::string& name) {
    if (std::ranges::find(_strategies, name) != _strategies.end()) return;
    if (std::ranges::find(AllRequests(), name, &NamedRequest::strategy) == AllRequests().end())
        return QzLogger::LogError("Slots", "There are no requests for a NetworkStrategy [{0}].", name);
    _strategies.push_back(name);
}

Routine NetworkController::ProcessRequest(std::string strategy, std::string request, Words words, bool* hasFailed) {
    const auto self = RefTo(this);
    if (std::ranges::find(_strategies, strategy) == _strategies.end())
        co_return QzLogger::LogError("Slots",
                                     "Could not find network strategy by name [{0}] in networkStrategies list, have "
                                     "you added this network strategy in your JSON file?",
                                     strategy);
    const NamedRequest* named = FindRequest(strategy, request);
    if (!named)
        co_return QzLogger::LogError("Slots", "Method Refrenced in Strategy does not exist on Strategy: [{0}::{1}]",
                                     strategy, request);

    const auto hasSucceeded = std::make_shared<bool>(false);
    // The machine awaits the reply, because the stage may end before it arrives.
    if (auto data = named->make(_game, words))
        co_await _game.WhenEnded(_game.StartRoutine(Send(*named, std::move(*data), hasSucceeded)));
    (hasFailed ? *hasFailed : _game.HasRequestFailed) = !*hasSucceeded;
    if (*hasSucceeded) co_return;
    QzLogger::LogError("Slots", "Last Event Failed, strategyName {0} , requestName {1}", strategy, request);
    if (!hasFailed) _game.Events->DispatchEvent(CoreEvents::NETWORK_REQUEST_FAILED);
}

Routine NetworkController::Send(const NamedRequest& named, RequestData data, std::shared_ptr<bool> hasSucceeded) const {
    const auto self = RefTo(this);
    // Shared, because the host may reply after this routine has ended.
    const auto reply = std::make_shared<std::optional<std::string>>();
    const DateTime requestTime = SystemClock::Now();
    co_await SlotGame::CatchAndReport(_game.Host->PerformRequest( // if the host throws, `reply` stays empty
        data, [reply](const std::string& text) { *reply = text; }, [](const std::string&) {}));
    *hasSucceeded = *reply && ProcessReply(**reply, data.BasePath, requestTime);
    if (!*reply) QzLogger::LogError("Slots", "Transaction {0} Failed", data.BasePath);
    if (*hasSucceeded && named.onSuccess) named.onSuccess(_game);
}

// Returns false if the reply can't be read. An empty reply counts as a success.
bool NetworkController::ProcessReply(const std::string& text, const std::string& path, DateTime requestTime) const {
    if (text.empty()) return true;
    try {
        _game.Models.Receive(JsonValue::Parse(text).As<JsonObject>(), path, requestTime);
        return true;
    } catch (const std::exception& e) { // including std::out_of_range, if a list is shorter than a model expects
        const auto* placed = dynamic_cast<const Exception*>(&e);
        QzLogger::LogError("Slots", "The answer to {0}: {1}", path, placed ? MessageWithPlace(*placed) : e.what());
        return false;
    }
}

} // namespace ZodaDerira2
