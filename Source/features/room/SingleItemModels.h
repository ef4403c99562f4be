#pragma once
// UI models for cards with hidden items: the images under the spaces, and a counter for each item that is required for
// a bingo. CardModel creates them.
#include "game/zidor/content/ProtoZidorCard.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

// The parameter of "play_singleroom_card_progress_update_amount_animation" and related UI actions.
struct SingleRoomCardProgressUpdateAmountParam {
    int32_t CardIndex = 0, ImageIndex = 0; // ImageIndex is the index of the counter, not of an image
};

class SingleImageModel final : public NamedModelCollection {
public:
    // A rectangle of spaces, defined by the column and row of its first and last spaces.
    struct Area {
        Vector2<float> Start, End;
        Vector2<int32_t> Size() const {
            return {static_cast<int32_t>(End.x - Start.x) + 1, static_cast<int32_t>(End.y - Start.y) + 1};
        }
    };

    SingleImageModel(int32_t cardIndex, int32_t index, const Ref<Sim::Proto::ProtoRoomItem>& item, const Area& area,
                     const std::string& background);
    static void Describe(DescriptionOf<SingleImageModel>& type);

    const int32_t Index; // the item's number on the card, starting at 1
    const Ref<Sim::Proto::ProtoRoomItem> ProtoRoomItem;
    const Vector2<int32_t> Size;
    const Vector2<float> startPosition, endPosition;

    Own<IntModel> CardIndex, Value;
    Own<SpriteModel> BackgroundModel, ImageModel;
    Own<BoolModel> IsRevealedFull;
    Own<StringModel> ItemId, ItemImage;
    Own<FloatModel> ScaleGlowVFX;
    Own<IntModel> ItemScale;
};

class SingleRequiredItemModel final : public NamedModelCollection {
public:
    SingleRequiredItemModel(int32_t cardIndex, int32_t index, const Ref<ProtoSingleRoomZidorCondition>& condition,
                            const Ref<ProtoSingleZidorCardData>& look);
    static void Describe(DescriptionOf<SingleRequiredItemModel>& type);

    // IncreaseAmount() counts an item without updating the display. UpdateAmountUI() displays the new amount when the
    // item has reached the counter.
    void IncreaseAmount();
    void UpdateAmountUI();

    const int32_t Index;
    const Ref<ProtoSingleRoomZidorCondition> ZidorCondition;

    Own<IntModel> CardIndex, Value, RequiredNumber;
    Own<SpriteModel> ItemImageModel, BarImageModel;
    Own<StringModel> AmountUI{"0"};
    Own<ColorModel> NumberColorModel;
    Own<StringModel> LootVomitTargetName, ItemIdModel;
    Own<BoolModel> IsFull;

private:
    int32_t _amount = 0;
    std::string _fullBarImage, _fullNumberColor;
};

} // namespace Brackwen::Client
