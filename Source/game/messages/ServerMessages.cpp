#include "game/messages/ServerMessages.h"

#include "core/config/Json.h"
#include "game/HardCodedProtoIDs.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SharedValueViewResolver.h"

namespace Brackwen::Sim {

namespace IDs = HardCodedProtoIDs;

QZ_RECORD(MessageSharedView, ID, BoxID, HasBeenRead, SentTime, Data, Expiration)
QZ_RECORD(MessagesSharedView, Messages)

const ISharedKey& MessagesFetchRequest::SharedKey() const { return MetaSharedKeys::AllMessages; }
const ISharedKey& UnmarkedMessageBoxSizeFetchRequest::SharedKey() const {
    return MetaSharedKeys::UnmarkedMessageBoxSize;
}

// Adds the template to a message from Teak, and converts its chips and diamonds to loot in the game's own format.
static void CompleteTeakMessage(JsonObject& data) {
    data.Set("proto", int64_t{IDs::ExternalMail::ChipLinkRewards});
    const JsonObject* rewards = data["rewards"].TryAs<JsonObject>();
    if (!rewards) return;
    JsonArray loot;
    for (const auto& [name, amount] : *rewards)
        if (name == "chips" || name == "diamonds")
            loot.Add(JsonObject{{"type", "resource"},
                                {"proto", int64_t{IDs::Resources::FromName(name)}},
                                {"amount", Json::GetValue<std::string>(*rewards, name)}});
    if (!loot.IsEmpty()) data.Set("attached_loot", loot);
}

MessageSharedView MessageSharedView::FromJson(const JsonValue& json) {
    // An invalid time in one message must not block the others.
    const auto timeOf = [&](std::string_view key) {
        const auto time = Json::GetValue<int64_t>(json, key);
        const bool isInCalendar = time >= 0 && time <= DateTime::MaxValue.ToUnixMilliseconds();
        return isInCalendar ? DateTime::FromUnixMilliseconds(time) : DateTime::UnixEpoch;
    };
    MessageSharedView message{.ID = Json::GetValue<std::string>(json, "msg_id"),
                              .BoxID = Json::GetValue<std::string>(json, "box_id"),
                              .HasBeenRead = Json::GetValue<bool>(json, "marked"),
                              .SentTime = timeOf("ts")};
    if (const JsonObject* data = json["data"].TryAs<JsonObject>()) message.Data = *data;
    if (!json["expires"].IsNull()) message.Expiration = timeOf("expires");
    if (message.Data["type"] == JsonValue(cTeak)) CompleteTeakMessage(message.Data);
    return message;
}

MessagesSharedView::MessagesSharedView(const JsonValue& json) {
    const JsonArray* messages = json.TryAs<JsonArray>();
    if (!messages) return;
    for (const JsonValue& message : *messages) Messages.push_back(MessageSharedView::FromJson(message));
}

static int32_t CountIn(const JsonValue& json) {
    int64_t count;
    return Json::TryConvert(json, count) ? static_cast<int32_t>(count) : 0;
}
UnmarkedMessageBoxSizeSharedView::UnmarkedMessageBoxSizeSharedView(const JsonValue& json)
    : UnreadCount(CountIn(json)) {}

void RegisterMessageViews(SharedValueViewResolver& views) {
    views.RegisterView<MessagesSharedView>(MetaSharedKeys::AllMessages);
    views.RegisterView<UnmarkedMessageBoxSizeSharedView>(MetaSharedKeys::UnmarkedMessageBoxSize);
}

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Mail {

QZ_RECORD(RequestDeleteMessages, MessageBoxId, MessageIds)

} // namespace Brackwen::Sim::Mail
