#pragma once
// A bingo card on the screen, and its spaces. They are created from the player's simulation, but after that only change
// when the provider changes them: a daub shows when its animation has ended.
//
//     const auto card = New<CardModel>(sim->GetZidorCard(0), room);
//     card->SpaceTapped.Add(WeakDelegate(daubs, &Daubing::CardSpaceTapped));
//     card->FindSpace(42)->IsDaubed->Set(true);
//
// A button with the action "zidor_space_tapped" on a space triggers the card's event. Spaces and hidden pictures are
// numbered column by column, as in the simulation.
#include "features/room/SingleItemModels.h"
#include "game/zidor/cards/ZidorCardData.h"

namespace Brackwen::Client {

using Sim::SpaceData;
using Sim::ZidorCardData;
using Sim::Proto::ProtoZidorRoom;

class CardSpaceModel final : public NamedModelCollection {
public:
    CardSpaceModel(const SpaceData& space, const ProtoZidorRoom& room);
    static void Describe(DescriptionOf<CardSpaceModel>& type);

    void SetPowerup(const Ref<ProtoPowerup>& powerup); // may be null
    void SetSubSymbolPowerup(const Ref<ProtoPowerup>& powerup);

    // In rooms with hidden items: called when the space was daubed, and when the whole item is uncovered.
    void RevealSpace();
    void UpdateMiniSpaceWhenRevealFullImage();

    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    EventList<CardSpaceModel&> SpaceTapped;

    const int32_t Index;
    Ref<ProtoPowerup> Powerup, SubSymbolPowerup;
    bool IsRevealFullItem;

    Own<BoolModel> IsFreeSpace;
    Own<IntModel> CardIndex, Value;
    Own<BoolModel> IsDaubed, IsZidor, IsJackpot, IsPowerballed, IsShowingDaubHint, ShowPowerup;
    Own<SpriteModel> PowerupSprite, SubSymbolPowerupSprite;
    Own<FloatModel> PowerUpIconOpacity;
    Own<StringModel> ZidorFTUEId;
    Own<BoolModel> IsShowingMiniSpace;
    Own<SpriteModel> MiniCardSprite;
    Own<ColorModel> MiniCardSpaceColor, ColumnColor;

private:
    struct MiniCardColors {
        explicit MiniCardColors(const ProtoZidorRoom& room);
        Engine::Color unrevealed{0.5f, 0.5f, 0.5f, 1};
        Engine::Color revealedPart{1, 251 / 255.0f, 0, 1};
        Engine::Color revealedFull{19 / 255.0f, 207 / 255.0f, 77 / 255.0f, 1};
    };
    const MiniCardColors _colors;
};

class CardModel final : public NamedModelCollection {
public:
    CardModel(const Ref<ZidorCardData>& card, const Ref<ProtoZidorRoom>& room);
    static void Describe(DescriptionOf<CardModel>& type);

    EventList<CardModel&, CardSpaceModel&> SpaceTapped; // not while the card is locked
    bool IsLocked() const { return CardData->CardState() == ZidorCardData::ECardState::Locked; }

    // These return null if there is none.
    Ref<CardSpaceModel> FindSpace(int32_t number) const;
    Ref<SingleImageModel> FindImage(int32_t number) const;
    Ref<SingleRequiredItemModel> GetProgressItemModel(const Ref<Sim::Proto::ProtoRoomItem>& roomItem) const;
    Ref<SingleRequiredItemModel> GetProgressItemModel(int32_t itemIndex) const;

    // Called when the item with this number was uncovered, in part or as a whole.
    void UpdateMiniCardForSingleRoom(int32_t imageIndex, bool isRevealedFullImage);

    const Ref<ZidorCardData> CardData;

    Own<IntModel> CardIndex;
    Own<SpriteModel> Image;
    Own<ArrayModel> Spaces, SingleImages, ProgressItems;
    Own<BoolModel> IsSingleCard, AvailableZidor, CalledJackpot;
    Own<SpriteModel> Background;

private:
    void Space_SpaceTapped(CardSpaceModel& space);
    void SetLayoutPatternForRevealSingleMode();
};

} // namespace Brackwen::Client
