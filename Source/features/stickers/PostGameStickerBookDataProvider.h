#pragma once
// The page of the sticker book after a round that brought stickers: they fly into it one by one, and a page that they
// complete can be exchanged for a star.
//
//     const auto won = New<PostGameStickerBookIntent>();
//     panels->Open<PostGameStickerBookDataProvider>(won);
//
// PostGameStickerBookPanel animates the stickers, and tells this provider when each has landed.
#include "features/MetaDataProvider.h"
#include "features/stickers/StickerCollectionModel.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class PostGameStickerLoot final : public Object {
public:
    GeneratedLoot StickerLoot;
    int32_t Quality = 0;                             // the rarer, the higher
    std::vector<GeneratedLoot> ExcessResourceGrants; // what the player got instead of a sticker that isn't needed
};
// The parameter of "post_game_sticker_book_show_stickers".
using PostGameStickerLoots = std::vector<Ref<PostGameStickerLoot>>;

class PostGameStickerBookDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"PostGameStickerBookDialog", UILayerId::LocalPopupLayer};
    static constexpr const char* STAR_UP_TAP_TIP_ID = "StarUpBonus";

    static void Describe(DescriptionOf<PostGameStickerBookDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PostGameStickerBookIntent
    void OnAdd() override;
    void OnRemove() override;

    Ref<StickerCollectionModel> StickerCollection; // as it was before the round, until the stickers land
    // One of these three buttons is shown, except while the stickers fly.
    Own<BoolModel> ShowCollectButton, ShowCollectStarButton, ShowContinueButton;
    Own<BoolModel> AnimationRunning, ShowInfoText;
    Own<ArrayModel> AlsoFound; // AwardItemModels of what else was in the chests

private:
    void ShowAlsoFound();
    void OnCollect();
    void OnCollectStar();
    void OnUpdateSticker(const Value& landed);
    Task<> ShowExcess(Ref<PostGameStickerLoot> landed);
    void OnStickersFinished();
    void OnStarUpFinished();
    void ShowStarUpTip();

    Ref<Sim::Adventures::AdventurePoint> _adventurePoint;
    PostGameStickerLoots _stickerLoot; // the rarest first
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
