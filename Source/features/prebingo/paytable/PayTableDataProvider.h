#pragma once
// Data for the dialogs that explain a room's payouts and features. The dialogs consist of pages defined by the room's
// content.
//
//     const auto intent = New<PayTableIntent>();
//     intent->ZidorRoom = room;
//     panels->Open<PayTableDataProvider>(intent);
#include "features/prebingo/BetBarModels.h"
#include "features/prebingo/paytable/PaytableModels.h"
#include "game/zidor/content/ZidorAwards.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class PagedDialogDataProvider : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<PagedDialogDataProvider>& type);
    void SetupPages(std::span<const ProtoRef<ProtoPayTablePage>> pages); // adds each template only once

    Own<ArrayModel> Pages; // TemplateModels
    Own<StringModel> DialogTitle;

protected:
    Ref<UIActionRegistry> _actionRegistry;
};

class PayTableDataProvider final : public PagedDialogDataProvider {
public:
    static constexpr DialogPlace cDialog{"PaytableDialog", UILayerId::LocalPopupLayer6};
    static void Describe(DescriptionOf<PayTableDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PayTableIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<IntModel> FriendlyCurrentIndex{1}, IndexValue{1}; // current page of stickers, starting at 1
    Own<PaytableThemePowerupModel> ThemePowerup;
    Own<ArrayModel> ZidorAwards, StickerCollection, Powerups;
    Own<StringModel> MaxBetJackpotAmount, RoomJackpotAmount; // the room's jackpot is set only if the top bet has none
    Own<JackpotPatternModel> MaxBetJackpotPattern, RoomJackpotPattern;
    Own<ArrayModel> BetLevelInfo; // a BetLevelInfo for each bet
    Own<PaytableHowToPlayModel> HowToPlayInfo;
    Own<BoolModel> AvailableDoubleZidor, AvailableTripleZidor, AvailableTacularZidor;

private:
    void ShowStickers(const Sim::Proto::ProtoStickerCollection& collection);
    void ShowJackpot(const ProtoZidorRoom& room);
    void OnStickerCollectionChanged(int32_t page);

    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
