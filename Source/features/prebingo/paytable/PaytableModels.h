#pragma once
// The lists in the dialogs that explain a room: its powerups, what its bingos pay, and the stickers that it gives.
#include "features/room/RoomModels.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {
class ProtoSingleZidorRoomData;
class ProtoSticker;
class ProtoZidorAward;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Client {

using Sim::Proto::ProtoZidorRoom;

// One line of a list.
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

// The chips for a number of bingos on one card: at the lowest bet that the player can choose, at a middle one, and at
// the highest.
class PaytableZidorAwardModel final : public NamedModelCollection {
public:
    PaytableZidorAwardModel(const Ref<ProtoZidorAward>& award, const Ref<ProtoZidorRoom>& room,
                            const Ref<MetaSimulation>& player);
    static void Describe(DescriptionOf<PaytableZidorAwardModel>& type);

    const Ref<ProtoZidorAward> Proto;
    Own<StringModel> Name, MinAward, MedAward, MaxAward;
};

// Texts and pictures about rooms where items are hidden.
class PaytableHowToPlayModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<PaytableHowToPlayModel>& type);
    void Set(const ProtoSingleZidorRoomData& room);

    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
};

// The powerups that the player can roll for the room, the rarest first.
ArrayModel::Elements RollablePowerups(const ProtoZidorRoom& room);

} // namespace Brackwen::Client
