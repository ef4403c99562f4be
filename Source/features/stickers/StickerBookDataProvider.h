#pragma once
// The sticker book. It has a page for each casino with a sticker collection, and a detailed view of a single sticker.
//
//     const auto book = New<StickerBookIntent>();
//     book->AdventurePoints = tour->GetPoints(), book->ShowAdventurePointCollection = london;
//     panels->ActivatePanel("StickerBookDialog", UILayerId::LocalPopupLayer2,
//                           {{&TypeOf<StickerBookDataProvider>(), book}});
//
// The actions "Next" and "Previous" turn the pages. "show_sticker_details" takes a StickerModel. Club members can
// request the sticker in the detailed view from their club: "request_sticker_from_club", "cancel_sticker_request".
#include "features/MetaDataProvider.h"
#include "features/stickers/StickerCollectionModel.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "screens/binding/BinderServices.h"

namespace Brackwen::Client {

struct StickerBookIntent final : IntentRecord {
    std::vector<Ref<AdventurePoint>> AdventurePoints;
    Ref<AdventurePoint> ShowAdventurePointCollection; // the page that opens; null: the first
};

class StickerDetailedView final : public NamedModelCollection {
public:
    StickerDetailedView(const MetaServices& services, const Ref<IDeepLinks>& links)
        : Sticker(New<StickerModel>(services.Player)), _actions(services.Actions), _links(links) {}
    static void Describe(DescriptionOf<StickerDetailedView>& type);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override; // handles "Goto"
    void Set(const StickerModel& sticker);

    const Ref<StickerModel> Sticker; // a copy of the sticker's model
    Own<BoolModel> GotoEnabled;      // whether the sticker is incomplete and "Goto" can show where to find it

    // Whether requests are available, and whether the player can request this sticker or cancel a request.
    Own<BoolModel> RequestOrDonateStickersFeatureEnabled, RequestEnabled, CancelEnabled;
    Own<BoolModel> WaitingForRequestUpdate; // true while the club's requests are being updated

private:
    const Ref<UIActionRegistry> _actions;
    const Ref<IDeepLinks> _links; // may be null
};

class StickerBookDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<StickerBookDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a StickerBookIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<IntModel> StartingIndex;        // index of the page that opens first
    Own<IntModel> FriendlyCurrentIndex; // number of the current page, from 1
    Own<IntModel> PagesCount;
    Ref<StickerCollectionModel> StickerCollectionPreview;
    Ref<StickerDetailedView> StickerDetails;
    Own<BoolModel> ShowStickerDetails;
    Own<BoolModel> InGuild;                                            // whether the player is a member of a club
    Own<BoolModel> ShowNext, ShowPrevious, PipNextArrow, PipPrevArrow; // a pip marks a complete page

private:
    void ShowCollection(int32_t index);
    void TurnTo(int32_t index);
    void ShowDetails(const Value& param);
    void ShowPaytable(const Value& param);

    // Requests to the club.
    void UpdateStickerRequestButtons();
    const GuildCollectableRequest* FindOwnRequest() const;
    Task<> UpdateGuildRequests(bool forceUpdate);
    void OnRequestStickerFromClub();
    void OnCancelStickerRequest();
    Task<> SendRequestCommand(Ref<ISimCommand> command);
    void OnShowRequestTapTip();

    std::vector<Ref<AdventurePoint>> _pages;
    int32_t _shownIndex = 0;
    std::vector<int32_t> _starsBefore; // the stars of each page's casino when the book was opened
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
