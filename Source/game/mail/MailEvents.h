#pragma once
// Events about the player's mail, and requests to the backend about the player's external message boxes.
#include "game/mail/MessageRepositories.h"
#include "game/messages/ServerMessages.h"

namespace Brackwen::Sim::Mail {

// `UniqueName` and `MessageBoxId` are the names of boxes on the backend.
struct RequestExternalMessageBoxCreate {
    std::string UniqueName;
    static void Describe(DescriptionOf<RequestExternalMessageBoxCreate>& type);
};
struct RequestExternalMessageBoxDelete {
    std::string UniqueName;
    static void Describe(DescriptionOf<RequestExternalMessageBoxDelete>& type);
};
struct RequestDeleteAllMessages {
    std::string MessageBoxId;
    static void Describe(DescriptionOf<RequestDeleteAllMessages>& type);
};

} // namespace Brackwen::Sim::Mail

namespace Brackwen::Sim::Meta {

// Asks the backend to delete these messages from its box, because they have been moved into the player's mailbox.
// Messages that have arrived since then must be kept.
struct RequestExternalDeleteAllMessages {
    Mail::MessageBox MessageBox;
    std::vector<std::string> MessageIds;
    static void Describe(DescriptionOf<RequestExternalDeleteAllMessages>& type);
};
struct RequestExternalSendMessage {
    int64_t ToQZID = 0;
    Mail::MessageBox MessageBox;
    JsonObject MessageData;
    TimeSpan TimeToLive;
    std::optional<int32_t> MaxBoxSize;
    std::string FullStrategy; // what happens when the box is full
};
struct SystemMailMessageReceivedEvent {
    Mail::MessageBoxID MessageBoxID;
    Mail::MessageID MessageID;
    static void Describe(DescriptionOf<SystemMailMessageReceivedEvent>& type);
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

struct MailReadEvent {
    Ref<Mail::Message> Message;
    static void Describe(DescriptionOf<MailReadEvent>& type);
};
struct MailDeletedEvent {
    Mail::MessageID MsgID;
    static void Describe(DescriptionOf<MailDeletedEvent>& type);
};
struct MailAttachmentsClaimedEvent {
    Ref<Mail::Message> Message;
    static void Describe(DescriptionOf<MailAttachmentsClaimedEvent>& type);
};

} // namespace Brackwen::Sim::Meta::Commands
