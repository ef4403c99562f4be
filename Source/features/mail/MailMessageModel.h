#pragma once
// The screen data of a letter, both for the mailbox and for the letter's own dialog. It is updated when the letter
// changes.
//
//     {"type": "LabelBinder", "DataKey": "._messages.title"}
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "Collect", "ActionParams": ["."]}
#include "core/events/Subscriber.h"
#include "features/MetaServices.h"
#include "game/mail/Message.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class MailMessageModel final : public NamedModelCollection, public ICellViewTemplateNameProvider {
public:
    using Letter = Ref<Sim::Mail::Message>;

    MailMessageModel(const Letter& message, const MetaServices& services);
    static void Describe(DescriptionOf<MailMessageModel>& type);

    static std::string BriefTemplateOf(const Sim::Mail::Message& message); // template of the letter's row in the list
    std::string GetTemplateName() const override { return BriefTemplateOf(*Message); }

    // Returns whether the letter is about a club's place in a league event or season. A command grants the prizes for
    // the place, so they aren't attached.
    bool IsLeagueResult() const;
    bool HasUnclaimedLoot() const {
        return !Message->AttachmentsClaimed() && (IsLeagueResult() || !Message->LootAttachments().empty());
    }
    void ShowLootVomit(); // shows the letter's presents flying to the HUD

    const Letter Message;

    Ref<TimerModel> _expiration;
    Own<BoolModel> _hasBeenRead, _attachmentsClaimed, _hasAttachments;
    Own<BoolModel> _hasUnclaimedLoot;
    Own<DictionaryModel<StringModel>> _messages; // texts for the letter's template
    Own<DictionaryModel<SpriteModel>> _images;   // images for the letter's template
    Own<ArrayModel> _attachments;                // GeneratedLootItemDatas

private:
    void UpdateFlags();

    const Ref<UIActionRegistry> _uiActionRegistry;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
