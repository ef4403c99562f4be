#pragma once
// The sticker book: a page for each casino that asks for stickers, and a closer look at a single one.
//
//     const auto book = New<StickerBookIntent>();
//     book->AdventurePoints = tour->GetPoints(), book->ShowAdventurePointCollection = london;
//     panels->ActivatePanel("StickerBookDialog", UILayerId::LocalPopupLayer2,
//                           {{&TypeOf<StickerBookDataProvider>(), book}});
//
// "Next" and "Previous" turn the pages, "show_sticker_details" takes a StickerModel. Members of a club may ask it for
// the sticker that they look at: "request_sticker_from_club", "cancel_sticker_request".
#include "features/MetaDataProvider.h"
#include "features/stickers/StickerCollectionModel.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "screens/binding/BinderServices.h"

namespace Brackwen::Client {

struct StickerBookIntent final : IntentRecord {
    std::vector<Ref<AdventurePoint>> AdventurePoints;
    Ref<AdventurePoint> ShowAdventurePointCollection; // null: the first
};

class StickerDetailedView final : public NamedModelCollection {
public:
    StickerDetailedView(const MetaServices& services, const Ref<IDeepLinks>& links)
        : Sticker(New<StickerModel>(services.Player)), _actions(services.Actions), _links(links) {}
    static void Describe(DescriptionOf<StickerDetailedView>& type);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override; // "Goto"
    void Set(const StickerModel& sticker);

    const Ref<StickerModel> Sticker; // a copy
    Own<BoolModel> GotoEnabled;      // the player lacks some, and "Goto" leads to where they are found

    // Whether the player may ask the club for it, or take back a request.
    Own<BoolModel> RequestOrDonateStickersFeatureEnabled, RequestEnabled, CancelEnabled;
    Own<BoolModel> WaitingForRequestUpdate; // the club is being asked

private:
    const Ref<UIActionRegistry> _actions;
    const Ref<IDeepLinks> _links; // may be null
};

class StickerBookDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<StickerBookDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a StickerBookIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<IntModel> StartingIndex;        // from 0
    Own<IntModel> FriendlyCurrentIndex; // from 1
    Own<IntModel> PagesCount;
    Ref<StickerCollectionModel> StickerCollectionPreview;
    Ref<StickerDetailedView> StickerDetails;
    Own<BoolModel> ShowStickerDetails;
    Own<BoolModel> InGuild;                                            // when the book was opened
    Own<BoolModel> ShowNext, ShowPrevious, PipNextArrow, PipPrevArrow; // a pip: that page is complete

private:
    void ShowCollection(int32_t index);
    void TurnTo(int32_t index);
    void ShowDetails(const Value& param);
    void ShowPaytable(const Value& param);

    // Requests to the club.
    void UpdateStickerRequestButtons();
    const GuildCollectableRequest* OpenRequest() const;
    Task<> UpdateGuildRequests(bool forceUpdate);
    void OnRequestStickerFromClub();
    void OnCancelStickerRequest();
    Task<> Ask(Ref<ISimCommand> command);
    void OnShowRequestTapTip();

    std::vector<Ref<AdventurePoint>> _pages;
    int32_t _shownIndex = 0;
    std::vector<int32_t> _starsBefore; // the stars of each page's casino when the book was opened
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
