#include "features/lobby/EventHUDItemModel.h"

#include "core/stats/ClampedValue.h"
#include "features/ContentFields.h"
#include "features/offers/OfferPopups.h"
#include "game/HardCodedStrings.h"
#include "game/leagues/LeagueEvent.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/liveevents/BonusRounds.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/offers/TacticalOffer.h"
#include "game/pass/BattlePass.h"
#include "game/quests/StickerCollections.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

QZ_SCREEN_DATA(EventHUDItemModel, CellViewTemplateNameModel, TimeRemaining, EnablePip, EndDate, StringFields,
               ImageFields, ColorFields)
QZ_SCREEN_DATA(BonusRoundRoundelItemModel, EventHUDItemModel, ProgressionImage, TotalStickerProgress,
               TotalStickerProgressValue, IsFullStickerProgress)

EventHUDItemModel::EventHUDItemModel(const MetaServices& services, const Ref<IDeepLinks>& links,
                                     Ref<DynamicAssetDownloadManager> downloads)
    : CellViewTemplateNameModel(""), _services(services), _links(links), _downloads(std::move(downloads)) {
    TimeRemaining = New<TimerModel>(_services.Time, TimerModel::Window(), _services.Text(Strings::OfferExpired));
}

template<class TContent> void EventHUDItemModel::Show(const TContent& content, const Entry& entry, DateTime endTime) {
    TimeRemaining->UpdateEndTime(endTime);
    ShowFields(content.StringFields, *StringFields);
    ShowFields(content.ImageFields, *ImageFields);
    ShowFields(content.ColorFields, *ColorFields);
    const auto ownTemplate = content.StringFields.Find("prefab");
    TemplateName->Set(entry.Template.empty() && ownTemplate ? TextOf(*ownTemplate) : entry.Template);
}

// Returns whether the event's progress bar is full or its current sticker collection is complete.
static bool HasReward(const Sim::Meta::ScheduledEvent& event, const Ref<MetaSimulation>& player) {
    const auto collection = event.CurrentStickerCollection();
    return player->BattlePassManager()->IsFull(event.ProtoReference()) ||
           (collection && collection->IsCollectionCompleted(player));
}

void EventHUDItemModel::SetEvent(const Sim::Meta::ScheduledEvent& event, const Entry& entry) {
    const DateTime end = event.EndTime().ToDateTime();
    Show(*event.Proto()->HUDData.Proto(), entry, end);
    OfferType = 0;
    OfferPriority = entry.Priority;
    EnablePip->Set(HasReward(event, _services.Player));
    EndDate->Set(Format(DeviceCulture(), "{0:m}", end.ToLocalTime()));
    _link = entry.Link;
    _linkParams = {{"id", event.EventId()}, {"entry", entry.EntryType}};
    _templates = {TemplateName->Value()};
    std::erase(_templates, ""); // an empty name would match every asset
}

void EventHUDItemModel::SetOffer(const Sim::Meta::TacticalOffer& offer, const Entry& entry) {
    Show(*offer.Proto(), entry, offer.EndTime);
    OfferType = 1;
    OfferPriority = offer.Proto()->PopupPriority;
    EnablePip->Set(offer.EnablePip());
    _link = "internal://intent/offer";
    _linkParams = {{"id", offer.OfferId}, {"entry", entry.EntryType}, {"entry_screen", entry.EntryScreen}};
    _templates = TemplatesOf(*offer.Proto());
}

void EventHUDItemModel::SetLeagueEvent(const Sim::Meta::LeagueEvent& event) {
    const auto proto = event.Proto();
    TimeRemaining->UpdateEndTime(event.EndTime().ToDateTime());
    StringFields->Clear();
    ImageFields->Clear();
    ColorFields->Clear();
    StringFields->Add("title", New<StringModel>(TextOf(proto->Name)));
    ImageFields->Add("banner", New<SpriteModel>(proto->EventBannerIcon));
    TemplateName->Set(proto->CarouselViewTemplate);
    _link = "internal://intent/go_to_league";
    _linkParams.clear();
}

bool EventHUDItemModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "Goto" || _link.empty() || !_links)
        return CellViewTemplateNameModel::TryDefaultActionHandling(actionName, params);
    if (_downloads && !_downloads->FinishedToDownloadBundlesForTemplates(_templates)) return false;
    _links->OpenLink(_link, _linkParams);
    return true;
}

bool EventHUDItemModel::ComesBefore(const Ref<ModelBase>& a, const Ref<ModelBase>& b) {
    const auto left = a.Cast<EventHUDItemModel>(), right = b.Cast<EventHUDItemModel>();
    if (left->OfferType != right->OfferType) return left->OfferType < right->OfferType;
    if (left->OfferPriority != right->OfferPriority) return left->OfferPriority > right->OfferPriority;
    return left->TimeRemaining->CompareTo(*right->TimeRemaining) < 0;
}

void BonusRoundRoundelItemModel::SetProgress(const Sim::Meta::ScheduledEvent& event, const MetaServices& services) {
    const auto collection = event.CurrentStickerCollection();
    if (!collection) return;
    const std::string* image = event.Proto()->HUDData->ImageFields.Find(
        Format("roundel_progress_image_index_{0}", event.CurrentStickerCollectionIndex()));
    ProgressionImage->Set(image ? *image : std::string());
    const int32_t percent = BonusRounds::ProgressOf(*collection, *services.Player).ToInt();
    TotalStickerProgress->SetUntyped(New<IClamped>(0, 100, percent));
    TotalStickerProgressValue->Set(std::to_string(percent) + services.Text(Strings::SymbolPercent));
    IsFullStickerProgress->Set(percent > 99);
}

} // namespace Brackwen::Client
