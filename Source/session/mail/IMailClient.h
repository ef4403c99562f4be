#pragma once
// The player's mail, including messages that are still on the server.
//
//     const auto mail = services->Resolve<IMailClient>();
//     for (const Ref<Message>& message : co_await mail->GetMailAsync()) …
//     if (!message->AttachmentsClaimed()) co_await mail->ClaimAttachmentsAsync(message);
//
// While the player is in the lobby, an UnreadMailEvent is published whenever the number of unread messages changes.
#include "game/mail/Message.h"
#include "runtime/tasks/Task.h"

namespace Brackwen::Client {

using Sim::Mail::Message;

struct UnreadMailEvent { // published on the presentation domain
    int32_t NumUnreadMessages = 0;
    bool NewUnreadMessages = false; // whether there are more unread messages than before
    static void Describe(DescriptionOf<UnreadMailEvent>& type);
};

class IMailClient {
public:
    virtual ~IMailClient() = default;

    virtual Task<std::vector<Ref<Message>>> GetMailAsync() = 0;
    virtual Task<int32_t> GetUnreadCountAsync() = 0; // returns the last known number

    // The returned tasks complete once the change has been made.
    virtual Task<> MarkReadAsync(Ref<Message> message) = 0;
    virtual Task<> ClaimAttachmentsAsync(Ref<Message> message) = 0;
    virtual Task<> DeleteAsync(Ref<Message> message) = 0;
};

} // namespace Brackwen::Client
