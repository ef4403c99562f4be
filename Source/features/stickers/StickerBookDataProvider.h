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
#include "screens/binding/BinderServices.h"

namespace Brackwen::Client {

struct StickerBookIntent final : IntentRecord {
    std::vector<Ref<AdventurePoint>> AdventurePoints;
    Ref<AdventurePoint> ShowAdventurePointCollection; // none: the first
};

class StickerDetailedView final : public NamedModelCollection {
public:
    StickerDetailedView(const Ref<MetaSimulation>& player, const Ref<IDeepLinks>& links)
        : Sticker(New<StickerModel>(player)), _links(links) {}
    static void Describe(DescriptionOf<StickerDetailedView>& type);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override; // "Goto"

    const Ref<StickerModel> Sticker; // a copy

    // He may ask his club for it.
    Own<BoolModel> RequestOrDonateStickersFeatureEnabled, RequestEnabled, CancelEnabled;
    Own<BoolModel> WaitingForRequestUpdate; // the club is being asked

private:
    const Ref<IDeepLinks> _links; // may be missing
};

class StickerBookDataProvider final : public MetaDataProvider, public IBackHandler {
public:
    static void Describe(DescriptionOf<StickerBookDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a StickerBookIntent
    void OnAdd() override;
    void OnRemove() override;
    void OnBackButtonPressed() override { Services().Actions->TryTriggerAction("close_sticker_collection"); }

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
    Task<> UpdateGuildRequests(bool forceUpdate);
    void OnRequestStickerFromClub();
    void OnCancelStickerRequest();
    Task<> Ask(Ref<ISimCommand> command);
    void OnShowRequestTapTip();

    std::vector<Ref<AdventurePoint>> _pages;
    int32_t _shownIndex = 0;
    int32_t _starsBefore = 0;                // of all casinos, when the book was opened
    std::optional<std::string> _openRequest; // the id of the player's own
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
