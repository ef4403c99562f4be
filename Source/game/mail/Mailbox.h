#pragma once
// The player's mailbox. It is created at the start of the player's first session.
//
//     sim->Mailbox().SendSystemMailMessage(*sim, welcome);
//     sim->Mailbox().Send(*sim, New<LeagueEventMessageContent>(proto, sim, report));
//     for (const Ref<Mail::Message>& message : sim->Mailbox().Messages()) …
//
// Mail that is part of a reward is delivered here automatically.
#include "game/mail/IMailSystem.h"
#include "game/mail/MessageRepositories.h"

namespace Brackwen::Sim::Mail {

class Mailbox final : public Object, public IMailSystem {
public:
    explicit Mailbox(WeakRef<IPersistencyStore> store) : _store(std::move(store)) {}

    bool IsReady() const override;
    MessageBox Box() const; // throws if called before the player's first session
    std::vector<Ref<Message>> Messages() const;
    Ref<Message> TryGet(MessageID id) const; // null if there is no such message
    Ref<Message> Add(Ref<MessageContent> content, DateTime sendTime, DateTime expiration,
                     const JsonObject& optionalData = {});
    bool Delete(MessageID id); // returns false if there is no such message

    // Sends a message from the game itself, with the current time. The message's template determines when it expires.
    Ref<Message> Send(MetaSimulation& sim, const Ref<MessageContent>& content, std::vector<GeneratedLoot> loot = {},
                      const JsonObject& optionalData = {});
    void SendSystemMailMessage(MetaSimulation& sim, const Ref<SystemMail>& mail) override {
        SendSystemMailMessage(sim, mail, {});
    }
    void SendSystemMailMessage(MetaSimulation& sim, const Ref<SystemMail>& mail, const JsonObject& optionalData);

    // Creates the boxes of a new player, and deletes messages that have expired or whose template no longer exists.
    void StartSession(MetaSimulation& sim, DateTime now, int64_t qzID);

private:
    IPersistencyStore& Store() const;

    WeakRef<IPersistencyStore> _store;
};

} // namespace Brackwen::Sim::Mail
