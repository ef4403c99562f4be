#include "session/rounds/RoundResults.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "core/random/LCGRandom.h"
#include "game/shared/FetchRequest.h"
#include "game/shared/MetaSharedKeys.h"
#include "runtime/tasks/Delay.h"

#include <algorithm>

namespace Brackwen::Client::RoundResults {

using Vintrel::Sim::ZidorSim::ZidorSim;
using Vintrel::Sim::ZidorSim::ZidorSimBuilder;

static constexpr std::string_view cLogChannel = "ZidorMultiplayer";
static constexpr std::string_view cRefundBox = "rounds_in_progress"; // the message box for the refunds of all players

static std::string BoxOf(int64_t qzID) { return Format("zidor_game_results:{0}", qzID); }

static bool HasResultOf(const std::string& sessionID, const JsonArray& messages) {
    return std::ranges::any_of(
        messages, [&](const JsonValue& message) { return message["data"]["session_id"] == JsonValue(sessionID); });
}

namespace {

class BoxRequest final : public FetchRequest {
public:
    BoxRequest(const ISharedKey& document, std::string boxID) : _document(document), _boxID(std::move(boxID)) {}
    const ISharedKey& SharedKey() const override { return _document; }
    std::optional<JsonValue> ToJson() const override { return JsonObject{{"box_id", _boxID}}; }

private:
    const ISharedKey& _document;
    const std::string _boxID;
};

// Checks whether the messages contain the results of the session. They are only fetched if their number has changed.
class Search {
public:
    Search(Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID)
        : _sharedValues(std::move(sharedValues)), _sessionID(std::move(sessionID)), _boxID(BoxOf(qzID)) {}

    Task<int64_t> Count() const {
        const JsonValue size = co_await Fetch(MetaSharedKeys::UnmarkedMessageBoxSize);
        co_return size.IsNull() ? 0 : size.As<int64_t>();
    }
    Task<bool> Check() {
        const int64_t count = co_await Count();
        if (count == _checkedCount) co_return false;
        const JsonValue all = co_await Fetch(MetaSharedKeys::AllMessages);
        const JsonArray messages = all.IsNull() ? JsonArray() : all.As<JsonArray>();
        if (static_cast<int64_t>(messages.Count()) != count) {
            QzLogger::LogWarning(cLogChannel, "Retrieved empty MessagesSharedView");
            co_return false;
        }
        _checkedCount = count;
        co_return HasResultOf(_sessionID, messages);
    }
    Task<bool> TryCheck() { // also returns false if the server doesn't answer
        try {
            co_return co_await Check();
        } catch (const Exception& failure) {
            QzLogger::LogWarning(cLogChannel, "Unable to ask for the results of a round: {0}", failure.Message());
        }
        co_return false;
    }

private:
    Task<JsonValue> Fetch(const ISharedKey& document) const {
        return _sharedValues->FetchDocument(New<BoxRequest>(document, _boxID), FetchOption::RetrieveValuesOnly);
    }

    const Ref<SharedValueFetcher> _sharedValues;
    const std::string _sessionID, _boxID;
    int64_t _checkedCount = 0;
};

} // namespace

Task<bool> WaitFor(IClock& clock, Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID,
                   TimeSpan retryDuration) {
    Search search(std::move(sharedValues), qzID, std::move(sessionID));
    LCGRandom random;
    const TimeSpan end = clock.Elapsed() + retryDuration;
    for (bool isLastTry = retryDuration <= TimeSpan::Zero;;) {
        if (co_await search.TryCheck()) co_return true;
        if (isLastTry) break;
        isLastTry = clock.Elapsed() >= end;
        co_await Delay(clock, TimeSpan::FromMilliseconds(random.Range(500, 999)));
    }
    QzLogger::LogWarning(cLogChannel, "Timed out without retrieving EndOfGame message");
    co_return false;
}

Task<bool> HaveArrived(Ref<SharedValueFetcher> sharedValues, int64_t qzID, std::string sessionID) {
    Search search(std::move(sharedValues), qzID, std::move(sessionID));
    co_return co_await search.TryCheck();
}

Task<bool> HaveAnyArrived(Ref<SharedValueFetcher> sharedValues, int64_t qzID) {
    const Search search(std::move(sharedValues), qzID, {});
    co_return co_await search.Count() > 0;
}

static void AddResult(const OfflineMessages& messages, const std::string& box, const JsonValue& result) {
    const std::vector<std::string> taken = messages.Names(box);
    const auto name = [](size_t number) { return "message" + std::to_string(number); };
    size_t number = 0;
    while (std::ranges::count(taken, name(number))) ++number;
    messages.Add(box, name(number), result);
}

static std::string RefundIdOf(const ZidorSim& round) {
    return Format("{0}_{1}", round.QzID(), round.RoomSim()->SessionID());
}

// Saves a result that says that the player never reached the room. If it is delivered, the meta game refunds the bet.
void SaveRefund(const OfflineMessages& messages, const ZidorSim& round, const ZidorSimBuilder& builder) {
    const auto refund = New<Vintrel::Sim::ZidorSim::EndOfGameMessage>();
    refund->Ticket = round.Ticket();
    refund->RoomData = {.RoomProto = round.RoomSim()->Proto(), .SessionID = round.RoomSim()->SessionID()};
    Serialization::SerializationContext context(builder.CreateMessageCache());
    messages.Add(cRefundBox, RefundIdOf(round),
                 JsonObject{{"qzid", round.QzID()},
                            {"session_id", refund->RoomData.SessionID},
                            {"base64_payload", Serialization::SerializationUtil::SerializeToBase64(refund, context)}});
}

void Save(const OfflineMessages& messages, ZidorSim& round, const ZidorSimBuilder& builder) {
    Serialization::SerializationContext context(builder.CreateMessageCache());
    AddResult(messages, BoxOf(round.QzID()),
              JsonObject{{"session_id", round.RoomSim()->SessionID()},
                         {"base64_payload", round.GetEndOfGameMessage(context, &round)}});
    messages.Delete(cRefundBox, RefundIdOf(round));
}

// A round with a saved result isn't refunded, even if its refund hasn't been deleted.
void RefundLostRounds(const OfflineMessages& messages) {
    for (const JsonValue& message : messages.Read(cRefundBox)) {
        const JsonValue& refund = message["data"];
        const std::string box = BoxOf(Json::GetValue<int64_t>(refund, "qzid"));
        if (!HasResultOf(Json::GetValue<std::string>(refund, "session_id"), messages.Read(box)))
            AddResult(messages, box, refund);
        messages.Delete(cRefundBox, message["msg_id"].As<std::string>());
    }
}

} // namespace Brackwen::Client::RoundResults
