#pragma once
// The sticker book: a page for each casino that asks for stickers, and a closer look at a single one.
//
//     const auto book = New<StickerBookIntent>();
//     book->AdventurePoints = tour->GetPoints(), book->ShowAdventurePointCollection = london;
//     panels->ActivatePanel("StickerBookDialog", UILayerId::LocalPopupLayer2,
//                           {{&TypeOf<StickerBookDataProvider>(), book}});
//
// "Next" and "Previous" turn the pages, "show_sticker_details" takes a StickerModel.
#include "client/features/stickers/StickerCollectionModel.h"

namespace Brackwen::Client {

struct StickerBookIntent final : IntentRecord {
    std::vector<Ref<AdventurePoint>> AdventurePoints;
    Ref<AdventurePoint> ShowAdventurePointCollection; // none: the first
};

class StickerDetailedView final : public NamedModelCollection {
public:
    explicit StickerDetailedView(const Ref<MetaSimulation>& player) : Sticker(New<StickerModel>(player)) {}
    static void Describe(DescriptionOf<StickerDetailedView>& type);

    const Ref<StickerModel> Sticker; // a copy
};

class StickerBookDataProvider final : public BrackwenDataProviderBase, public IBackHandler {
public:
    static void Describe(DescriptionOf<StickerBookDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a StickerBookIntent
    void OnAdd() override;
    void OnRemove() override;
    void OnBackButtonPressed() override { _services->Actions->TryTriggerAction("close_sticker_collection"); }

    Own<IntModel> StartingIndex;        // from 0
    Own<IntModel> FriendlyCurrentIndex; // from 1
    Own<IntModel> PagesCount;
    Ref<StickerCollectionModel> StickerCollectionPreview;
    Ref<StickerDetailedView> StickerDetails;
    Own<BoolModel> ShowStickerDetails;
    Own<BoolModel> ShowNext, ShowPrevious, PipNextArrow, PipPrevArrow; // a pip: that page is complete

private:
    void ShowCollection(int32_t index);
    void TurnTo(int32_t index);
    void ShowDetails(const Value& param);

    WeakRef<Container> _container;
    std::optional<MetaServices> _services;
    std::vector<Ref<AdventurePoint>> _pages;
    int32_t _shownIndex = 0;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
