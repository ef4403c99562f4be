#pragma once
// The dialogs that explain a room: what it pays and offers, page by page. The room's content names the pages.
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

    Own<IntModel> FriendlyCurrentIndex{1}, IndexValue{1}; // the current page of stickers, from 1
    Own<PaytableThemePowerupModel> ThemePowerup;
    Own<ArrayModel> ZidorAwards, StickerCollection, Powerups;
    Own<StringModel> MaxBetJackpotAmount, RoomJackpotAmount; // only one is set, preferably the highest bet's
    Own<JackpotPatternModel> MaxBetJackpotPattern, RoomJackpotPattern;
    Own<ArrayModel> BetLevelInfo; // one for each bet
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
