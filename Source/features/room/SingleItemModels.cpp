#include "features/room/SingleItemModels.h"

#include "game/zidor/content/RoomCosmetics.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(SingleImageModel, NamedModelCollection, CardIndex, Value, BackgroundModel, ImageModel, IsRevealedFull,
               ItemId, ItemImage, ScaleGlowVFX, ItemScale)
QZ_SCREEN_DATA(SingleRequiredItemModel, NamedModelCollection, CardIndex, Value, RequiredNumber, ItemImageModel,
               BarImageModel, AmountUI, NumberColorModel, LootVomitTargetName, ItemIdModel, IsFull)

static std::string PictureOf(const Ref<Sim::Proto::ProtoRoomItem>& item, const Vector2<int32_t>& size) {
    const std::string* picture = item ? item->ImageSizeList.Find(size) : nullptr;
    return picture ? *picture : std::string();
}

SingleImageModel::SingleImageModel(int32_t cardIndex, int32_t index, const Ref<Sim::Proto::ProtoRoomItem>& item,
                                   const Area& area, const std::string& background)
    : Index(index), ProtoRoomItem(item), Size(area.Size()), startPosition(area.Start), endPosition(area.End),
      CardIndex(cardIndex), Value(index), BackgroundModel(background), ImageModel(PictureOf(item, Size)),
      ItemId(item ? item->Id : std::string()), ItemImage(PictureOf(item, Size)),
      ScaleGlowVFX(2.0f * static_cast<float>(std::max(Size.x, Size.y))), ItemScale(std::max(Size.x, Size.y)) {}

SingleRequiredItemModel::SingleRequiredItemModel(int32_t cardIndex, int32_t index,
                                                 const Ref<ProtoSingleRoomZidorCondition>& condition,
                                                 const Ref<ProtoSingleZidorCardData>& look)
    : Index(index), ZidorCondition(condition), CardIndex(cardIndex), Value(index), RequiredNumber(condition->Quantity) {
    if (const auto item = condition->Item.Proto()) {
        ItemImageModel->Set(item->Icon);
        ItemIdModel->Set(item->Id);
    }
    LootVomitTargetName->Set(Format("singleroom_progressbar_vomit_target_{0}_{1}", cardIndex, ItemIdModel->Value()));
    const auto progress = look ? look->RoomCardProgress.Proto() : nullptr;
    if (!progress) return;
    BarImageModel->Set(progress->NumberCountingBg);
    NumberColorModel->Set(progress->NumberCountingColor);
    _fullBarImage = progress->FullNumberCountingBg;
    _fullNumberColor = progress->FullNumberCountingColor;
}

void SingleRequiredItemModel::IncreaseAmount() { _amount = std::min(_amount + 1, RequiredNumber->Value()); }

void SingleRequiredItemModel::UpdateAmountUI() {
    AmountUI->Set(std::to_string(_amount));
    if (_amount < RequiredNumber->Value()) return;
    IsFull->Set(true);
    BarImageModel->Set(_fullBarImage);
    NumberColorModel->Set(_fullNumberColor);
}

} // namespace Brackwen::Client
