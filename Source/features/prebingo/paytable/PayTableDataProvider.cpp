#include "features/prebingo/paytable/PayTableDataProvider.h"

#include "core/injection/Container.h"
#include "game/quests/StickerCollections.h"
#include "game/zidor/content/SingleItemRooms.h"

namespace Brackwen::Client {

void PagedDialogDataProvider::Describe(DescriptionOf<PagedDialogDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Field("Pages", &PagedDialogDataProvider::Pages);
    type.Field("DialogTitle", &PagedDialogDataProvider::DialogTitle);
    type.Injects(&PagedDialogDataProvider::_actionRegistry);
}

void PagedDialogDataProvider::SetupPages(std::span<const ProtoRef<ProtoPayTablePage>> pages) {
    for (const auto& page : pages) {
        const std::string& path = page->PageTemplate;
        const auto hasSameTemplate = [&](const Ref<ModelBase>& other) {
            return other.Cast<TemplateModel>()->ResourceIDModel->Value() == path;
        };
        if (std::ranges::none_of(*Pages, hasSameTemplate)) Pages->Add(New<TemplateModel>(path));
    }
}

void PayTableDataProvider::Describe(DescriptionOf<PayTableDataProvider>& type) {
    using Self = PayTableDataProvider;
    type.Base<PagedDialogDataProvider>();
    type.Constructor<>();
    QZ_EXPAND(QZ_EACH(QZ_RECORD_FIELD, FriendlyCurrentIndex, IndexValue, ThemePowerup, ZidorAwards, StickerCollection,
                      Powerups, MaxBetJackpotAmount, RoomJackpotAmount, MaxBetJackpotPattern, RoomJackpotPattern,
                      BetLevelInfo, HowToPlayInfo, AvailableDoubleZidor, AvailableTripleZidor, AvailableTacularZidor))
    type.Injects(&Self::_metaSimProvider);
}

void PayTableDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto opened = intent.As<PayTableIntent>();
    if (!opened) return;
    const Ref<ProtoZidorRoom> room = opened->ZidorRoom;
    const Ref<MetaSimulation> player = _metaSimProvider->Sim();
    const bool hasSeveralBingos = room->RoomType != ProtoZidorRoom::ERoomType::Single;
    for (const auto* available : {&AvailableDoubleZidor, &AvailableTripleZidor, &AvailableTacularZidor})
        (*available)->Set(hasSeveralBingos);
    ThemePowerup->Set(*room);
    if (room->SingleRoomData) HowToPlayInfo->Set(*room->SingleRoomData.Proto());
    SetupPages(room->PaytablePages);
    for (const auto& award : room->ZidorRewards)
        ZidorAwards->Add(New<PaytableZidorAwardModel>(award.Proto(), room, player));
    if (room->StickerCollection) ShowStickers(*room->StickerCollection.Proto());
    Powerups->AddRange(RollablePowerups(*room));
    ShowJackpot(*room);
    for (const auto& bet : room->BetLevels) {
        const auto info = New<Client::BetLevelInfo>();
        info->Set(bet.Proto(), room, player);
        BetLevelInfo->Add(info);
    }
}

void PayTableDataProvider::ShowStickers(const Sim::Proto::ProtoStickerCollection& collection) {
    std::vector<Ref<ProtoSticker>> stickers;
    for (const auto& [sticker, count] : collection.StickerSet) stickers.push_back(sticker.Proto());
    std::ranges::stable_sort(stickers, std::greater(), [](const auto& sticker) { return sticker->Quality->Value; });
    for (const auto& sticker : stickers) StickerCollection->Add(New<PaytableStickerModel>(sticker));
}

void PayTableDataProvider::ShowJackpot(const ProtoZidorRoom& room) {
    const auto show = [&](const Sim::Proto::ZidorJackpot& jackpot, StringModel& amount, JackpotPatternModel& pattern) {
        const auto chips = JackpotAmountOf(jackpot, _metaSimProvider->Sim());
        if (!chips) return false;
        amount.Set(Format(DeviceCulture(), "{0:N0}", *chips));
        pattern.SetPattern(jackpot.JackpotPattern.Proto());
        return true;
    };
    if (!room.BetLevels.empty())
        for (const auto& jackpot : room.BetLevels.back()->Jackpots)
            if (show(*jackpot, *MaxBetJackpotAmount, *MaxBetJackpotPattern)) return;
    if (room.RoomJackpot && room.RoomJackpot->JackpotPattern)
        show(*room.RoomJackpot, *RoomJackpotAmount, *RoomJackpotPattern);
}

void PayTableDataProvider::OnAdd() {
    PagedDialogDataProvider::OnAdd();
    _actions.On(_actionRegistry, "sticker_collection_changed", this, &PayTableDataProvider::OnStickerCollectionChanged);
}

void PayTableDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    PagedDialogDataProvider::OnRemove();
}

void PayTableDataProvider::OnStickerCollectionChanged(int32_t page) { FriendlyCurrentIndex->Set(page + 1); }

} // namespace Brackwen::Client
