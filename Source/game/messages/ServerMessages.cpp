#include "game/messages/ServerMessages.h"

#include "core/config/Json.h"
#include "game/shared/MetaSharedKeys.h"

namespace Brackwen::Sim {

const ISharedKey& MessagesFetchRequest::SharedKey() const { return MetaSharedKeys::AllMessages; }

static DateTime FromUnixTime(int64_t milliseconds) {
    return DateTime::UnixEpoch + TimeSpan{milliseconds * TimeSpan::cTicksPerMillisecond};
}

MessagesSharedView::MessagesSharedView(const JsonValue& json) {
    const JsonArray* messages = json.TryAs<JsonArray>();
    if (!messages) return;
    for (const JsonValue& message : *messages) {
        MessageSharedView& view = Messages.emplace_back();
        view.ID = Json::GetValue<std::string>(message, "msg_id");
        view.BoxID = Json::GetValue<std::string>(message, "box_id");
        view.HasBeenRead = Json::GetValue<bool>(message, "marked");
        view.SentTime = FromUnixTime(Json::GetValue<int64_t>(message, "ts"));
        view.Data = message["data"];
        if (!message["expires"].IsNull()) view.Expiration = FromUnixTime(Json::GetValue<int64_t>(message, "expires"));
    }
}

} // namespace Brackwen::Sim
