#pragma once
// The page of the sticker book that opens after a round. The stickers won in the round fly into it one by one. A
// complete page can be exchanged for a star.
//
//     const auto won = New<PostGameStickerBookIntent>();
//     panels->Open<PostGameStickerBookDataProvider>(won);
//
// PostGameStickerBookPanel animates the stickers, and notifies this provider when each of them has landed.
#include "features/MetaDataProvider.h"
#include "features/stickers/StickerCollectionModel.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class PostGameStickerLoot final : public Object {
public:
    GeneratedLoot StickerLoot;
    int32_t Quality = 0;                             // higher for rarer stickers
    std::vector<GeneratedLoot> ExcessResourceGrants; // loot granted in place of an excess sticker
};
// The parameter of "post_game_sticker_book_show_stickers".
using PostGameStickerLoots = std::vector<Ref<PostGameStickerLoot>>;

class PostGameStickerBookDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"PostGameStickerBookDialog", UILayerId::LocalPopupLayer};
    static constexpr const char* STAR_UP_TAP_TIP_ID = "StarUpBonus";

    static void Describe(DescriptionOf<PostGameStickerBookDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a PostGameStickerBookIntent
    void OnAdd() override;
    void OnRemove() override;

    Ref<StickerCollectionModel> StickerCollection; // shows the amounts from before the round until the stickers land
    // One of these three buttons is visible, except while the stickers are flying.
    Own<BoolModel> ShowCollectButton, ShowCollectStarButton, ShowContinueButton;
    Own<BoolModel> AnimationRunning, ShowInfoText;
    Own<ArrayModel> AlsoFound; // AwardItemModels of the chests' other contents

private:
    Task<> ShowAlsoFound();
    void OnCollect();
    void OnCollectStar();
    void OnUpdateSticker(const Value& landed);
    Task<> ShowExcess(Ref<PostGameStickerLoot> landed);
    void OnStickersFinished();
    void OnStarUpFinished();
    void ShowStarUpTip();

    Ref<Sim::Adventures::AdventurePoint> _adventurePoint;
    PostGameStickerLoots _stickerLoot; // rarest first
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
