#include "features/mail/MailMessageModel.h"

#include "features/rewards/GeneratedLootItemData.h"
#include "features/rewards/RewardFlights.h"
#include "game/EventDomains.h"
#include "game/leagues/LeagueReports.h"
#include "game/mail/MailEvents.h"

namespace Brackwen::Client {

using Sim::ClientEventDomains::Presentation;

QZ_SCREEN_DATA(MailMessageModel, NamedModelCollection, _expiration, _hasBeenRead, _attachmentsClaimed, _hasAttachments,
               _hasUnclaimedLoot, _messages, _images, _attachments)

std::string MailMessageModel::BriefTemplateOf(const Sim::Mail::Message& message) {
    return "/UI/" + message.Content()->BriefViewTemplate();
}

MailMessageModel::MailMessageModel(const Letter& message, const MetaServices& services)
    : Message(message), _expiration(New<TimerModel>(services.Time, TimerModel::Window{.End = message->Expiration()})),
      _uiActionRegistry(services.Actions) {
    const MessageContent& content = *message->Content();
    for (const std::string& key : content.TextKeys())
        _messages->Add(key, New<StringModel>(content.Text(key).value_or("")));
    for (const std::string& key : content.ImageKeys())
        _images->Add(key, New<SpriteModel>(content.Image(key).value_or("")));
    for (const GeneratedLoot& loot : message->LootAttachments())
        if (const auto item = GeneratedLootItemData::Create(loot, _uiActionRegistry)) _attachments->Add(item);
    _hasAttachments->Set(!message->LootAttachments().empty());
    UpdateFlags();
    _subscriber.SubscribeGlobal(Presentation(), [this](const MailAttachmentsClaimedEvent&) { UpdateFlags(); });
    _subscriber.SubscribeGlobal(Presentation(), [this](const MailReadEvent&) { UpdateFlags(); });
}

bool MailMessageModel::IsLeagueResult() const {
    const Ref<MessageContent>& content = Message->Content();
    return content.As<LeagueEventMessageContent>() || content.As<LeagueEventSeasonMessageContent>();
}

void MailMessageModel::UpdateFlags() {
    _hasBeenRead->Set(Message->HasBeenRead());
    _attachmentsClaimed->Set(Message->AttachmentsClaimed());
    _hasUnclaimedLoot->Set(HasUnclaimedLoot());
}

void MailMessageModel::ShowLootVomit() {
    for (const Ref<ModelBase>& each : *_attachments) {
        const auto item = each.Cast<GeneratedLootItemData>();
        const Ref<LootVomitData> flight = FlightToHUD(item->Loot, _uiActionRegistry);
        flight->Type = LootVomitType::ResourceFountainSmall;
        item->LootVomitModel->Set(flight);
    }
}

} // namespace Brackwen::Client
