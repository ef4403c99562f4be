#pragma once
// A live event, offer or league event, displayed in the lobby as a roundel (a circular badge), a carousel page or a
// banner above the rooms. The action "Goto" opens it.
//
//     const auto badge = New<EventHUDItemModel>(services, links);
//     badge->SetEvent(*event, {.Template = hud->RoundelViewTemplate, .Link = hud->RoundelDeepLinkURI, .EntryType = "roundel"});
//
// Texts and images come from the content, for example "._roundelItems[0].StringFields.title".
#include "features/MetaServices.h"
#include "screens/assets/DynamicAssetDownloads.h"
#include "screens/binding/BinderServices.h"
#include "screens/binding/Models.h"

namespace Brackwen::Sim::Meta {
class LeagueEvent;
class ScheduledEvent;
class TacticalOffer;
} // namespace Brackwen::Sim::Meta

namespace Brackwen::Client {

class EventHUDItemModel : public CellViewTemplateNameModel {
public:
    // Describes where and how the lobby shows the item.
    struct Entry {
        std::string Template;            // if empty, the content's string field "prefab" is used
        std::string Link;                // ignored for offers, because they open their own popup
        std::string EntryType = "other"; // "roundel", "carousel", "room_select_banner" or "bonus_round"
        std::string EntryScreen = "unknown";
        int32_t Priority = 0; // ignored for offers, because they have their own priority
    };

    // If `downloads` is null, all assets are assumed to be on the device.
    EventHUDItemModel(const MetaServices& services, const Ref<IDeepLinks>& links,
                      Ref<DynamicAssetDownloadManager> downloads = {});
    static void Describe(DescriptionOf<EventHUDItemModel>& type);

    void SetEvent(const Sim::Meta::ScheduledEvent& event, const Entry& entry);
    void SetOffer(const Sim::Meta::TacticalOffer& offer, const Entry& entry);
    void SetLeagueEvent(const Sim::Meta::LeagueEvent& event);

    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    // Sorts events before offers, then by descending priority, then by end time.
    static bool ComesBefore(const Ref<ModelBase>& a, const Ref<ModelBase>& b);

    int32_t OfferType = 0; // 1 for offers, otherwise 0
    int32_t OfferPriority = 0;

    Ref<TimerModel> TimeRemaining;
    Own<BoolModel> EnablePip; // true if there is something new or a reward to claim
    Own<StringModel> EndDate; // for example "March 4"; empty for offers and league events
    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<DictionaryModel<ColorModel>> ColorFields;

private:
    template<class TContent> void Show(const TContent& content, const Entry& entry, DateTime endTime);

    const MetaServices _services;
    const Ref<IDeepLinks> _links; // if null, a tap does nothing
    std::string _link;
    std::vector<std::pair<std::string, std::string>> _linkParams;
    const Ref<DynamicAssetDownloadManager> _downloads;
    std::vector<std::string> _templates; // assets that must be downloaded before a tap has any effect
};

// The roundel of an event with a bonus round. It also shows the player's progress in the event's current sticker
// collection.
class BonusRoundRoundelItemModel final : public EventHUDItemModel {
public:
    using EventHUDItemModel::EventHUDItemModel;
    static void Describe(DescriptionOf<BonusRoundRoundelItemModel>& type);
    void SetProgress(const Sim::Meta::ScheduledEvent& event, const MetaServices& services);

    Own<SpriteModel> ProgressionImage;
    Own<BoundedNumberModel> TotalStickerProgress{0, 1, 0};
    Own<StringModel> TotalStickerProgressValue; // "40%"
    Own<BoolModel> IsFullStickerProgress;
};

} // namespace Brackwen::Client
