#include "features/room/CardModel.h"

#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/RoomCosmetics.h"
#include "screens/ui/ColorUtils.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(CardSpaceModel, NamedModelCollection, IsFreeSpace, CardIndex, Value, IsDaubed, IsZidor, IsJackpot,
               IsPowerballed, IsShowingDaubHint, ShowPowerup, PowerupSprite, SubSymbolPowerupSprite, PowerUpIconOpacity,
               ZidorFTUEId, IsShowingMiniSpace, MiniCardSprite, MiniCardSpaceColor, ColumnColor)
QZ_SCREEN_DATA(CardModel, NamedModelCollection, CardIndex, Image, Spaces, SingleImages, ProgressItems, IsSingleCard,
               AvailableZidor, CalledJackpot, Background)

static constexpr std::string_view cSubSymbolIcon = "-subsymbol";
static constexpr float cOpacityWithoutPowerup = 0.7f;

// If there are more columns than colours, the remaining columns use the last colour.
static Engine::Color ColorOfColumn(const ProtoZidorRoom& room, int32_t column) {
    const auto& colors = room.ColumnColors;
    if (colors.empty()) return {1, 1, 1, 1};
    const auto color = colors[std::min(static_cast<size_t>(column), colors.size() - 1)].Proto();
    if (!color) return {1, 1, 1, 1};
    const auto part = [](uint8_t value) { return static_cast<float>(value) / 255.0f; };
    return {part(color->R), part(color->G), part(color->B), part(color->A)};
}

CardSpaceModel::MiniCardColors::MiniCardColors(const ProtoZidorRoom& room) {
    const auto data = room.RoomType == ProtoZidorRoom::ERoomType::Single ? room.SingleRoomData.Proto() : nullptr;
    const auto miniCard = data ? data->RoomMiniCard.Proto() : nullptr;
    if (!miniCard) return;
    const auto setIfGiven = [](Engine::Color& color, const std::string& hex) {
        if (!hex.empty()) color = UI::ColorUtils::GetColorFromHex(hex);
    };
    setIfGiven(unrevealed, miniCard->UnrevealedColor);
    setIfGiven(revealedPart, miniCard->RevealedPartColor);
    setIfGiven(revealedFull, miniCard->RevealedFullColor);
}

CardSpaceModel::CardSpaceModel(const SpaceData& space, const ProtoZidorRoom& room)
    : Index(space.Index()), IsRevealFullItem(space.IsRevealedFullImage()), IsFreeSpace(space.FreeSpace()),
      CardIndex(space.CardIndex()), Value(space.Value()), IsDaubed(space.IsDaubed()), IsZidor(space.IsPartOfZidor()),
      IsJackpot(space.IsPartOfJackpot()), ZidorFTUEId(Format("card_{0}_space_{1}", space.CardIndex(), space.Value())),
      IsShowingMiniSpace(space.SpaceState() != ZidorCardData::ECardState::Locked && space.IsOccupiedSingleImage() &&
                         (space.IsRevealedFullImage() || space.IsRevealedPartImage())),
      MiniCardSprite(space.MiniSpaceImage()), ColumnColor(ColorOfColumn(room, space.Column())), _colors(room) {
    SetPowerup(space.Powerup());
    SetSubSymbolPowerup(space.SubSymbolPowerup());
    PowerUpIconOpacity->Set(Powerup ? Powerup->PowerUpIconOpacity : cOpacityWithoutPowerup);
    MiniCardSpaceColor->Set(IsRevealFullItem    ? _colors.revealedFull
                            : IsDaubed->Value() ? _colors.revealedPart
                                                : _colors.unrevealed);
}

void CardSpaceModel::SetPowerup(const Ref<ProtoPowerup>& powerup) {
    Powerup = powerup;
    PowerupSprite->Set(!powerup ? "" : powerup->OnBoardIcon.empty() ? powerup->Icon : powerup->OnBoardIcon);
}

void CardSpaceModel::SetSubSymbolPowerup(const Ref<ProtoPowerup>& powerup) {
    SubSymbolPowerup = powerup;
    SubSymbolPowerupSprite->Set(!powerup                       ? ""
                                : powerup->OnBoardIcon.empty() ? powerup->Icon + std::string(cSubSymbolIcon)
                                                               : powerup->OnBoardIcon);
}

void CardSpaceModel::RevealSpace() {
    IsDaubed->Set(true);
    SetPowerup(nullptr);
    if (!IsRevealFullItem) MiniCardSpaceColor->Set(_colors.revealedPart);
}

void CardSpaceModel::UpdateMiniSpaceWhenRevealFullImage() {
    MiniCardSpaceColor->Set(_colors.revealedFull);
    IsRevealFullItem = true;
}

bool CardSpaceModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "zidor_space_tapped") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    SpaceTapped.Raise(*this);
    return true;
}

CardModel::CardModel(const Ref<ZidorCardData>& card, const Ref<ProtoZidorRoom>& room)
    : CardData(card), CardIndex(card->CardIndex()),
      IsSingleCard(card->Proto()->CardType == ProtoZidorCard::ECardType::Single), AvailableZidor(!IsLocked()),
      CalledJackpot(card->CalledJackpotCount() > 0) {
    ArrayModel::Elements spaces;
    for (const Ref<SpaceData>& space : card->Spaces()) {
        const auto model = New<CardSpaceModel>(*space, *room);
        model->SpaceTapped.Add(WeakDelegate(this, &CardModel::Space_SpaceTapped));
        spaces.push_back(model);
    }
    Spaces->AddRange(spaces);
    if (IsSingleCard->Value() && card->RoomSingleCardData()) SetLayoutPatternForRevealSingleMode();
}

void CardModel::SetLayoutPatternForRevealSingleMode() {
    const Sim::SingleCardData& hiddenItems = *CardData->RoomSingleCardData();
    const auto look = CardData->Proto()->SingleZidorCardData.Proto();
    if (look) Background->Set(look->CardBackground);

    // Each item covers a rectangle of spaces. Because the spaces are in order, the item's first and last spaces are
    // opposite corners.
    Dictionary<int32_t, SingleImageModel::Area> areas;
    for (const Ref<SpaceData>& space : CardData->Spaces()) {
        const int32_t number = hiddenItems.ItemAt(space->Column(), space->Row());
        if (number < 1) continue;
        const Vector2<float> place(static_cast<float>(space->Column()), static_cast<float>(space->Row()));
        areas.TryAdd(number, {place, place});
        areas.At(number).End = place;
    }
    const auto& items = hiddenItems.ItemDistribution()->Items();
    for (const auto& [number, area] : areas)
        if (const auto index = static_cast<size_t>(number - 1); index < items.size())
            SingleImages->Add(New<SingleImageModel>(CardIndex->Value(), number, items[index].Proto(), area,
                                                    look ? look->ItemBackground : std::string()));

    for (const auto& condition : hiddenItems.ZidorConditions())
        ProgressItems->Add(
            New<SingleRequiredItemModel>(CardIndex->Value(), ProgressItems->Count(), condition.Proto(), look));
}

void CardModel::Space_SpaceTapped(CardSpaceModel& space) {
    if (!IsLocked()) SpaceTapped.Raise(*this, space);
}

// Returns the first element for which `test` returns true, or null.
template<class T> static Ref<T> FindIn(const ArrayModel& list, const auto& test) {
    for (const Ref<ModelBase>& element : list)
        if (const auto model = element.Cast<T>(); test(*model)) return model;
    return nullptr;
}

Ref<CardSpaceModel> CardModel::FindSpace(int32_t number) const {
    return FindIn<CardSpaceModel>(*Spaces, [&](const auto& space) { return space.Value->Value() == number; });
}

Ref<SingleImageModel> CardModel::FindImage(int32_t number) const {
    return FindIn<SingleImageModel>(*SingleImages, [&](const auto& image) { return image.Index == number; });
}

Ref<SingleRequiredItemModel> CardModel::GetProgressItemModel(const Ref<Sim::Proto::ProtoRoomItem>& roomItem) const {
    return FindIn<SingleRequiredItemModel>(
        *ProgressItems, [&](const auto& counter) { return counter.ZidorCondition->Item.Proto() == roomItem; });
}

Ref<SingleRequiredItemModel> CardModel::GetProgressItemModel(int32_t itemIndex) const {
    return FindIn<SingleRequiredItemModel>(*ProgressItems,
                                           [&](const auto& counter) { return counter.Index == itemIndex; });
}

void CardModel::UpdateMiniCardForSingleRoom(int32_t imageIndex, bool isRevealedFullImage) {
    const auto& hiddenItems = CardData->RoomSingleCardData();
    if (imageIndex < 1 || IsLocked() || !hiddenItems) return;
    for (const Ref<SpaceData>& space : CardData->Spaces()) {
        if (hiddenItems->ItemAt(space->Column(), space->Row()) != imageIndex) continue;
        const auto model = Spaces->At<CardSpaceModel>(space->Index());
        model->IsShowingMiniSpace->Set(true);
        if (isRevealedFullImage) model->UpdateMiniSpaceWhenRevealFullImage();
    }
}

} // namespace Brackwen::Client
