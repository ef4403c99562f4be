#pragma once
// Models for the lists in the dialogs that explain a room: powerups, bingo payouts and stickers.
#include "features/room/RoomModels.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {
class ProtoSingleZidorRoomData;
class ProtoSticker;
class ProtoZidorAward;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Client {

using Sim::Proto::ProtoZidorRoom;

// Base class for list entries.
class PaytableItemModel : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<PaytableItemModel>& type);

    Own<SpriteModel> Icon;
    Own<StringModel> FriendlyName, FriendlyDescription, RarityFriendlyName;
    Own<ColorModel> RarityColor;

protected:
    void ShowRarity(const Ref<ProtoQuality>& quality);
};

class PaytablePowerupModel final : public PaytableItemModel {
public:
    explicit PaytablePowerupModel(const Ref<ProtoPowerup>& powerup);
    static void Describe(DescriptionOf<PaytablePowerupModel>& type);

    const Ref<ProtoPowerup> Proto;
};

class PaytableStickerModel final : public PaytableItemModel {
public:
    explicit PaytableStickerModel(const Ref<ProtoSticker>& sticker);
    static void Describe(DescriptionOf<PaytableStickerModel>& type);

    const Ref<ProtoSticker> Proto;
};

// The room's own powerup.
class PaytableThemePowerupModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<PaytableThemePowerupModel>& type);
    void Set(const ProtoZidorRoom& room);

    Own<SpriteModel> Icon, DemoImage;
    Own<StringModel> FriendlyName, FriendlyDescription, AdventurePointName, DescriptionText1, DescriptionText2;
};

// The chips that a player wins for a certain number of bingos on one card: at the lowest unlocked bet, at a medium bet,
// and at the highest bet.
class PaytableZidorAwardModel final : public NamedModelCollection {
public:
    PaytableZidorAwardModel(const Ref<ProtoZidorAward>& award, const Ref<ProtoZidorRoom>& room,
                            const Ref<MetaSimulation>& player);
    static void Describe(DescriptionOf<PaytableZidorAwardModel>& type);

    const Ref<ProtoZidorAward> Proto;
    Own<StringModel> Name, MinAward, MedAward, MaxAward;
};

// Texts and images that explain rooms with hidden items.
class PaytableHowToPlayModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<PaytableHowToPlayModel>& type);
    void Set(const ProtoSingleZidorRoomData& room);

    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
};

// Returns a PaytablePowerupModel for each powerup that can be rolled for the room, starting with the rarest.
ArrayModel::Elements RollablePowerups(const ProtoZidorRoom& room);

} // namespace Brackwen::Client
