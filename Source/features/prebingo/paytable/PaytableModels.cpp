#include "features/prebingo/paytable/PaytableModels.h"

#include "game/quests/Stickers.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "game/zidor/content/ZidorAwards.h"
#include "screens/ui/ColorUtils.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(PaytableItemModel, NamedModelCollection, Icon, FriendlyName, FriendlyDescription, RarityFriendlyName,
               RarityColor)
QZ_SCREEN_DATA(PaytablePowerupModel, PaytableItemModel)
QZ_SCREEN_DATA(PaytableStickerModel, PaytableItemModel)
QZ_SCREEN_DATA(PaytableThemePowerupModel, NamedModelCollection, Icon, DemoImage, FriendlyName, FriendlyDescription,
               AdventurePointName, DescriptionText1, DescriptionText2)
QZ_SCREEN_DATA(PaytableZidorAwardModel, NamedModelCollection, Name, MinAward, MedAward, MaxAward)
QZ_SCREEN_DATA(PaytableHowToPlayModel, NamedModelCollection, StringFields, ImageFields)

void PaytableItemModel::ShowRarity(const Ref<ProtoQuality>& quality) {
    if (!quality) return;
    RarityFriendlyName->Set(TextOf(quality->FriendlyName));
    RarityColor->Set(UI::ColorUtils::ToColor(quality->Color));
}

PaytablePowerupModel::PaytablePowerupModel(const Ref<ProtoPowerup>& powerup) : Proto(powerup) {
    Icon->Set(powerup->Icon);
    FriendlyName->Set(TextOf(powerup->FriendlyName));
    FriendlyDescription->Set(TextOf(powerup->FriendlyDescription));
    ShowRarity(powerup->Rarity.Proto());
}

PaytableStickerModel::PaytableStickerModel(const Ref<ProtoSticker>& sticker) : Proto(sticker) {
    Icon->Set(sticker->CompleteIcon);
    FriendlyName->Set(TextOf(sticker->ProtoResource->FriendlyName));
    ShowRarity(sticker->Quality.Proto());
}

void PaytableThemePowerupModel::Set(const ProtoZidorRoom& room) {
    const Ref<ProtoPowerup> powerup = room.ThemePowerup.Proto();
    AdventurePointName->Set(Translated(room.FriendlyName));
    if (!powerup) return;
    const auto& elements = room.ZidorRoomElements;
    const bool hasOwnImage = elements && !elements->AlternateThemePowerupImage.empty();
    Icon->Set(powerup->Icon);
    DemoImage->Set(hasOwnImage ? elements->AlternateThemePowerupImage : powerup->DemoImage);
    FriendlyName->Set(TextOf(powerup->FriendlyName));
    FriendlyDescription->Set(TextOf(powerup->FriendlyDescription));
    DescriptionText1->Set(TextOf(powerup->DescriptionText1));
    DescriptionText2->Set(TextOf(powerup->DescriptionText2));
}

PaytableZidorAwardModel::PaytableZidorAwardModel(const Ref<ProtoZidorAward>& award, const Ref<ProtoZidorRoom>& room,
                                                 const Ref<MetaSimulation>& player)
    : Proto(award), Name(TextOf(award->Name)) {
    const auto& bets = room->BetLevels;
    if (bets.empty()) return; // a room that is coming soon has no bets yet
    const auto chipsAt = [&](const ProtoRef<ProtoZidorBetLevel>& bet) {
        return Format(DeviceCulture(), "{0:N0}",
                      ProtoZidorRoom::GetChipCount(New<BetContext>(nullptr, bet.Proto()), award->Award));
    };
    const auto context = New<ZidorBetLevelUnlockContext>(room, player);
    const auto lowest = std::ranges::find_if(bets, [&](const auto& bet) {
        return !bet->UnlockRequirement || bet->UnlockRequirement->CheckRequirements(context);
    });
    MinAward->Set(chipsAt(lowest == bets.end() ? bets.front() : *lowest));
    MedAward->Set(chipsAt(bets[bets.size() / 2]));
    MaxAward->Set(chipsAt(bets.back()));
}

void PaytableHowToPlayModel::Set(const ProtoSingleZidorRoomData& room) {
    for (const auto& [name, text] : room.StringFields) StringFields->Add(name, New<StringModel>(TextOf(text)));
    for (const auto& [name, image] : room.ImageFields) ImageFields->Add(name, New<SpriteModel>(image));
}

ArrayModel::Elements RollablePowerups(const ProtoZidorRoom& room) {
    std::vector<Ref<ProtoPowerup>> powerups;
    for (const auto* rolls :
         {&room.PowerupRollSettings->StandardRollsAvailable, &room.PowerupRollSettings->PremiumRollsAvailable})
        for (const auto& bundle : *rolls)
            for (const auto& table : bundle->RollTables)
                for (const auto& entry : table->All({})) {
                    const Ref<ProtoPowerup> powerup = entry->Powerup.Proto();
                    if (!powerup->HideInPaytables && std::ranges::count(powerups, powerup) == 0)
                        powerups.push_back(powerup);
                }
    std::ranges::stable_sort(powerups, std::greater(), [](const auto& powerup) { return powerup->Rarity->Value; });
    ArrayModel::Elements models;
    for (const auto& powerup : powerups) models.push_back(New<PaytablePowerupModel>(powerup));
    return models;
}

} // namespace Brackwen::Client
