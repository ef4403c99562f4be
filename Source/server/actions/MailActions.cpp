// Backend actions for the message boxes of players.
#include "game/mail/MailEvents.h"
#include "server/actions/ServerActionRows.h"

namespace Brackwen::Server {

static JsonArray ListOf(const std::vector<std::string>& texts) { return JsonArray({texts.begin(), texts.end()}); }

static const ServerActionRow cMailActions[] = {
    AddedTo("register_message_box",
            [](const RequestExternalMessageBoxCreate& box) {
                return JsonObject{{"box_id", box.UniqueName}};
            }),
    AddedTo("deregister_message_box",
            [](const RequestExternalMessageBoxDelete& box) {
                return JsonObject{{"box_id", box.UniqueName}};
            }),
    AddedTo("delete_messages",
            [](const RequestDeleteMessages& messages) {
                return JsonObject{{"box_id", messages.MessageBoxId}, {"msg_ids", ListOf(messages.MessageIds)}};
            }),
    AddedTo("delete_all_messages",
            [](const RequestDeleteAllMessages& messages) {
                return JsonObject{{"box_id", messages.MessageBoxId}};
            }),
    // The ids are listed so that messages that arrive in the meantime aren't deleted.
    DependsOn(
        "delete_all_messages",
        [](const RequestExternalDeleteAllMessages& messages) {
            return JsonObject{{"box_id", messages.MessageBox.GlobalName}, {"msg_ids", ListOf(messages.MessageIds)}};
        }),
    DependsOn("send_message",
              [](const RequestExternalSendMessage& message) {
                  const bool isLimited = message.MaxBoxSize.has_value();
                  return JsonObject{{"box_id", message.MessageBox.UniqueName + ":" + std::to_string(message.ToQZID)},
                                    {"msg", message.MessageData},
                                    {"ttl", message.TimeToLive.ticks / TimeSpan::FromMilliseconds(1).ticks},
                                    {"max_box_size", isLimited ? JsonValue(*message.MaxBoxSize) : nullptr},
                                    {"full_strategy", isLimited ? JsonValue(message.FullStrategy) : nullptr}};
              }),
};

std::span<const ServerActionRow> MailActions() { return cMailActions; }

} // namespace Brackwen::Server
