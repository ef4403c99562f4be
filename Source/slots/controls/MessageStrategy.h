#pragma once
// Shows a text on an object of the machine's art.
//
//     "Prompt": {"Type": "MessageStrategy", "Tags": {"MessageObject": "PromptText"}, "MetaData": {"MessageText": "Spin!"}}
//     "wait Prompt Init", "wait Prompt ShowMessage", …, "wait Prompt HideMessage"
//
// Strategies for messages with numbers derive from MessageStrategy, and pass the finished text to ShowText().
#include "engine/ui/Label.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

// The base class of all messages, also of those without a MessageText.
class AMessageStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AMessageStrategy>& type);
    virtual Routine Init() = 0; // before it is first shown
    virtual Routine ShowMessage() = 0;
    virtual Routine HideMessage() = 0;
};

class MessageStrategy : public AMessageStrategy {
public:
    static void Describe(DescriptionOf<MessageStrategy>& type);
    Routine Init() override;
    Routine ShowMessage() override { return ShowText(MessageText); }
    Routine HideMessage() override;

    Handle<SceneObject> MessageObject; // it, or something below it, has a label
    std::string MessageText;

protected:
    Routine ShowText(std::string text);
    void SetTextMesh();
    void GetTextComponent() { SetTextMesh(); }
    Handle<Label> TextComponent; // null before Init
};

// Shows its message when the player has done nothing for a while. Sequences report what the player does:
//
//     "call Invite WaitUntilPlayerIsInactive", …, "call Invite PlayerIsActive"      hides it, and starts to wait again
class PlayerInactiveMessageStrategy final : public MessageStrategy {
public:
    static void Describe(DescriptionOf<PlayerInactiveMessageStrategy>& type);

private:
    void WaitUntilPlayerIsInactive() { WaitFor(InitialWaitPeriodForPlayerActivity); }
    Routine PlayerIsActive();
    void WaitFor(float seconds);
    Routine WaitingUntilInactive(float seconds);

    float InitialWaitPeriodForPlayerActivity = 5, WaitPeriodAfterActivity = 5;
    RoutineId _waiting;
};

} // namespace ZodaDerira2::Strategies
