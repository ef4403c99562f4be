#pragma once
// The UI models of a bingo card and its spaces. They are created from the player's simulation but don't follow it.
// Instead, the round's screen updates them, for example when the animation of a daub has ended.
//
//     const auto card = New<CardModel>(sim->GetZidorCard(0), room);
//     card->SpaceTapped.Add(WeakDelegate(daubs, &Daubing::CardSpaceTapped));
//     card->FindSpace(42)->IsDaubed->Set(true);
//
// The UI action "zidor_space_tapped" on a space raises the card's SpaceTapped event. Spaces and hidden images are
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

    void SetPowerup(const Ref<ProtoPowerup>& powerup); // null removes the powerup
    void SetSubSymbolPowerup(const Ref<ProtoPowerup>& powerup);

    // For rooms with hidden items. RevealSpace() is called when the space has been daubed, and
    // UpdateMiniSpaceWhenRevealFullImage() when the entire item has been uncovered.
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

    EventList<CardModel&, CardSpaceModel&> SpaceTapped; // not raised while the card is locked
    bool IsLocked() const { return CardData->CardState() == ZidorCardData::ECardState::Locked; }

    // The lookup functions return null if there is no match.
    Ref<CardSpaceModel> FindSpace(int32_t number) const;
    Ref<SingleImageModel> FindImage(int32_t number) const;
    Ref<SingleRequiredItemModel> GetProgressItemModel(const Ref<Sim::Proto::ProtoRoomItem>& roomItem) const;
    Ref<SingleRequiredItemModel> GetProgressItemModel(int32_t itemIndex) const;

    // Called when the item with the number `imageIndex` has been partly or fully uncovered.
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
