#include "game/mail/Mailbox.h"

#include "game/MetaSimulation.h"
#include "game/loot/LootContexts.h"
#include "game/loot/Reward.h"
#include "game/mail/MailEvents.h"

namespace Brackwen::Sim::Mail {

IPersistencyStore& Mailbox::Store() const {
    const Ref<IPersistencyStore> store = _store.Lock();
    if (!store) throw InvalidOperationException("There is no mailbox");
    return *store; // the owner of the simulation keeps it alive
}

bool Mailbox::IsReady() const {
    return _store.Lock() && WyMessageBoxRepository(Store()).TryGetByUniqueName(MessageBoxes::Mail);
}

MessageBox Mailbox::Box() const {
    const WyMessageBoxRepository boxes(Store());
    const MessageBox* box = boxes.TryGetByUniqueName(MessageBoxes::Mail);
    if (!box) throw InvalidOperationException("There is no mailbox");
    return *box;
}

std::vector<Ref<Message>> Mailbox::Messages() const { return WyMessageRepository(Store()).GetAllMessages(Box().ID); }
Ref<Message> Mailbox::TryGet(MessageID id) const { return WyMessageRepository(Store()).TryGetMessage(id); }
bool Mailbox::Delete(MessageID id) { return WyMessageRepository(Store()).Delete(id); }

Ref<Message> Mailbox::Add(Ref<MessageContent> content, DateTime sendTime, DateTime expiration,
                          const JsonObject& optionalData) {
    return WyMessageRepository(Store()).AddMessage(Box().ID, std::move(content), sendTime, expiration, optionalData);
}

Ref<Message> Mailbox::Send(MetaSimulation& sim, const Ref<MessageContent>& content, std::vector<GeneratedLoot> loot,
                           const JsonObject& optionalData) {
    const DateTime now = sim.Now().ToDateTime();
    const Ref<Message> message = Add(content, now, now + content->ExpiresIn(), optionalData);
    message->AttachLoot(std::move(loot));
    sim.Publish(SystemMailMessageReceivedEvent{message->OwningBoxID(), message->ID()});
    return message;
}

void Mailbox::SendSystemMailMessage(MetaSimulation& sim, const Ref<SystemMail>& mail, const JsonObject& optionalData) {
    std::vector<GeneratedLoot> loot;
    if (mail->AttachedLoot) loot = RollLoot(*mail->AttachedLoot, New<LootMetaSimContext>(RefTo(&sim)));
    Send(sim, New<MetaSimMessageContent>(mail, RefTo(&sim)), std::move(loot), optionalData);
}

// Ensures that the player has this box on the server. If the stored box belongs to another player, because the account
// was copied or got a new id, this player gets a new box, and the other player keeps the old one.
static void EnsureBox(WyMessageBoxRepository& boxes, MetaSimulation& sim, const std::string& name, int64_t qzID) {
    const std::string globalName = name + ":" + std::to_string(qzID);
    const MessageBox* box = boxes.TryGetByUniqueName(name);
    if (box && box->GlobalName == globalName) return;
    if (box)
        boxes.ChangeGlobalName(box->ID, globalName);
    else
        boxes.CreateExternal(name, globalName);
    PublishGlobal(sim.EventDispatcher(), RequestExternalMessageBoxCreate{globalName});
}

void Mailbox::StartSession(MetaSimulation& sim, DateTime now, int64_t qzID) {
    WyMessageBoxRepository boxes(Store());
    EnsureBox(boxes, sim, MessageBoxes::Mail, qzID);
    EnsureBox(boxes, sim, MessageBoxes::ZidorGameResults, qzID);
    for (const Ref<Message>& message : Messages()) {
        const bool isExpired = message->Expiration() <= now;
        if (!isExpired && message->Content()->IsValid()) continue;
        if (!isExpired) sim.Process([&] { message->ClaimAttachments(sim); }); // the player can no longer open it
        Delete(message->ID());
    }
}

} // namespace Brackwen::Sim::Mail
