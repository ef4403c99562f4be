#pragma once
// Shows a message on one of the machine's labels.
//
//     "Prompt": {"Type": "MessageStrategy", "Tags": {"MessageObject": "PromptText"}, "MetaData": {"MessageText": "Spin!"}}
//     "wait Prompt Init", "wait Prompt ShowMessage", …, "wait Prompt HideMessage"
//
// Strategies whose messages contain numbers derive from MessageStrategy, and pass the complete text to ShowText().
#include "engine/ui/Label.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

// The base class of all message strategies, including those without a MessageText.
class AMessageStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AMessageStrategy>& type);
    virtual Routine Init() = 0; // must be called before the first ShowMessage()
    virtual Routine ShowMessage() = 0;
    virtual Routine HideMessage() = 0;
};

class MessageStrategy : public AMessageStrategy {
public:
    static void Describe(DescriptionOf<MessageStrategy>& type);
    Routine Init() override;
    Routine ShowMessage() override { return ShowText(MessageText); }
    Routine HideMessage() override;

    Handle<SceneObject> MessageObject; // this object or one of its descendants has the label
    std::string MessageText;

protected:
    Routine ShowText(std::string text);
    void SetTextMesh();
    void GetTextComponent() { SetTextMesh(); }
    Handle<Label> TextComponent; // null until Init() is called
};

// Shows its message once the player has been inactive for a while. Sequences report the player's activity:
//
//     "call Invite WaitUntilPlayerIsInactive", …, "call Invite PlayerIsActive"      hides the message, and waits again
class PlayerInactiveMessageStrategy final : public MessageStrategy {
public:
    static void Describe(DescriptionOf<PlayerInactiveMessageStrategy>& type);

private:
    void WaitUntilPlayerIsInactive() { RestartWaiting(InitialWaitPeriodForPlayerActivity); }
    Routine PlayerIsActive();
    void RestartWaiting(float seconds);
    Routine WaitingUntilInactive(float seconds);

    float InitialWaitPeriodForPlayerActivity = 5, WaitPeriodAfterActivity = 5;
    RoutineId _waiting;
};

} // namespace ZodaDerira2::Strategies
