#pragma once
// The models of a card in a room that hides items under its spaces: the hidden pictures, and how many of each item the
// player still needs for a bingo. CardModel.h makes them.
#include "game/zidor/content/ProtoZidorCard.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

struct SingleRoomCardProgressUpdateAmountParam { // "play_singleroom_card_progress_update_amount_animation"
    int32_t CardIndex = 0, ImageIndex = 0;       // ImageIndex: the index of the counter, not of a picture
};

class SingleImageModel final : public NamedModelCollection {
public:
    // A rectangle of spaces: its first and last, by column and row.
    struct Area {
        Vector2<float> Start, End;
        Vector2<int32_t> Size() const {
            return {static_cast<int32_t>(End.x - Start.x) + 1, static_cast<int32_t>(End.y - Start.y) + 1};
        }
    };

    SingleImageModel(int32_t cardIndex, int32_t index, const Ref<Sim::Proto::ProtoRoomItem>& item, const Area& area,
                     const std::string& background);
    static void Describe(DescriptionOf<SingleImageModel>& type);

    const int32_t Index; // the item's number on the card, from 1 on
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

    // IncreaseAmount() only counts the item. UpdateAmountUI() shows the new amount when the item has flown to the
    // counter.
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
