#include "features/events/EventPageDataProvider.h"

#include "core/stats/ClampedValue.h"
#include "features/ContentFields.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/BonusRounds.h"
#include "game/liveevents/EventCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ProtoResource.h"
#include "game/zidor/content/LinkedContent.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;
namespace Strings = HardCodedProtoIDs::Strings;
using Sim::Proto::ProtoStickerCollection;

void EventPageDataProvider::Describe(DescriptionOf<EventPageDataProvider>& type) {
    using Self = EventPageDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ProgressGroups, EventProgress, ProgressMarkerPlacementPercent, LeftPaddingColor,
            RightPaddingColor, InRepeatableEndStage, EventStickers, TotalStickerProgress, TotalStickerProgressValue,
            IsFullStickerProgress, ProgressBarTexture, ProgressionImageModel, CurrentProgressImage, ShowImageProgress)
    QZ_EACH(QZ_RECORD_FIELD, BonusRoundPiggyLootItem, BonusRoundLootItems, EventTimer, StringFields, ImageFields,
            ColorFields, PostGameMode, Boosted, ShowBoostInfoPage, HowToPlayEnabled, PlayEnabled, TimerEnabled,
            TurnInEnabled, TurnInSequenceRunning, BonusRoundPlayTurnInSequence)
}

std::string PageOf(const Ref<Sim::Meta::ScheduledEvent>& event) {
    const auto proto = event ? event->Proto() : nullptr;
    const auto hud = proto ? proto->HUDData.Proto() : nullptr;
    return hud ? hud->MainPageViewTemplate : "";
}

void EventPageDataProvider::Initialize(const Ref<IIntent>& intent) {
    EventStickers = New<StickerCollectionModel>(Services());
    EventTimer = New<TimerModel>(Services().Time);
    Boosted->Set(IsBoosted());
    if (const auto page = intent.As<EventPageIntent>(); page && page->Event && page->Event->Proto()) ShowEvent(*page);
}

void EventPageDataProvider::ShowEvent(const EventPageIntent& page) {
    _event = page.Event;
    PostGameMode->Set(page.EntryType == EventPageIntent::cPostGame);
    EventTimer->Set(Services().Player->Now().ToDateTime(), _event->EndTime().ToDateTime());
    if (const auto hud = _event->Proto()->HUDData.Proto()) {
        ShowFields(hud->StringFields, *StringFields);
        ShowFields(hud->ImageFields, *ImageFields);
        ShowFields(hud->ColorFields, *ColorFields);
    }
    ShowProgressImage();
    UpdateEventProgress(true);
}

void EventPageDataProvider::OnAdd() {
    using Self = EventPageDataProvider;
    MetaDataProvider::OnAdd();
    _isOpen = true;
    const auto on = [&](const char* action, auto handler) { _actions.On(Services().Actions, action, this, handler); };
    on("refresh_collection_pages", &Self::RefreshStickers);
    on("simple_rewards_close", &Self::OnSimpleRewardsClosed);
    on("bonus_round_main_screen_close", &Self::CloseBonusRoundMainScreen);
    on("bonus_round_piggy_chip_reward_click", &Self::OnBonusRoundPiggyRewardClick);
    on("event_boost_button_tapped", &Self::OnBoostButtonClicked);
    on("powerup_expired", [](Self& self) { self.Boosted->Set(self.IsBoosted()); });
    on("close_event_boost_info_page", [](Self& self) { self.ShowBoostInfoPage->Set(false); });
    on("event_quest_button_tapped", [](Self& self) {
        self.Trigger("enter_quest_state", std::string("Event"));
        self.Trigger("event_popup_close");
    });
    on("go_to_last_casino_for_event", &Self::OnPlayButtonTapped);
    _actions.On(Services().Actions, "event_collection_turned_in", this, &Self::OnCollectionTurnedIn);
}

void EventPageDataProvider::OnRemove() {
    _isOpen = false;
    TurnInSequenceRunning->Set(false);
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void EventPageDataProvider::Trigger(const char* action, const Value& param) const {
    Services().Actions->TryTriggerAction(action, param);
}

// The player's progress.

void EventPageDataProvider::RefreshStickers() {
    if (!_event || !_event->Proto() || !_event->Proto()->HasCollectibles()) return;
    EventStickers->Set(_event);
    if (const auto& collection = EventStickers->ProtoStickerCollection) ShowStickerProgress(*collection);
}

void EventPageDataProvider::ShowProgressImage() {
    if (const std::string* image = _event->CurrentProgressImageFields().Find("progress_image"))
        CurrentProgressImage->Set(*image);
}

// After the last level, there is no current collection, so only the track and its images are updated.
void EventPageDataProvider::UpdateEventProgress(bool isFirst) {
    const auto proto = _event->Proto();
    if (!proto || proto->Progression.empty()) return;
    RefreshStickers();
    ShowTrack();
    BonusRoundPiggyLootItem->Clear();
    BonusRoundLootItems->Clear();
    const auto images = _event->CurrentProgressImageFields();
    if (const std::string* bar = images.Find("progress_bar")) ProgressBarTexture->Set(*bar);
    const std::string* image = images.Find("progress_image");
    ShowImageProgress->Set(image && !image->empty());
    if (ShowImageProgress->Value()) ProgressionImageModel->Set(*image);
    const auto collection = _event->CurrentStickerCollection();
    if (!collection) return;
    if (!isFirst) BonusRoundPlayTurnInSequence->Set(IsFullStickerProgress->Value());
    if (collection->IsBonusRound()) ShowBonusRound(*collection);
}

void EventPageDataProvider::ShowTrack() {
    _track = EventTrack(Services(), _event);
    ProgressGroups->Clear();
    for (const auto& group : _track.Groups()) ProgressGroups->Add(group);
    const auto collection = _event->CurrentStickerCollection();
    if (collection && collection->Repeatable) InRepeatableEndStage->Set(true);
    if (!_track.Groups().empty()) {
        LeftPaddingColor->Set(_track.Groups().front()->GroupColor->Value());
        RightPaddingColor->Set(_track.Groups().back()->GroupColor->Value());
    }
    const int32_t done = _event->CurrentRewardsTrackNodeIndex();
    EventProgress->Min->SetUntyped(static_cast<float>(_track.First()));
    EventProgress->Max->SetUntyped(static_cast<float>(_track.Last()));
    EventProgress->Current->SetUntyped(static_cast<float>(done));
    ProgressMarkerPlacementPercent->Set(_track.MarkerPositionAt(static_cast<float>(done)));
    _track.Center({done, done + 1});
}

void EventPageDataProvider::ShowStickerProgress(const ProtoStickerCollection& collection) {
    _stickerPercent = Sim::Meta::BonusRounds::ProgressOf(collection, *Services().Player).ToInt();
    TotalStickerProgressValue->Set(std::to_string(_stickerPercent) + Services().Text(Strings::SymbolPercent));
    IsFullStickerProgress->Set(_stickerPercent >= 100);
}

void EventPageDataProvider::SetBonusRoundStickerProgress() {
    if (!IsFullStickerProgress->Value()) TotalStickerProgress->SetUntyped(New<IClamped>(0, 100, _stickerPercent));
}

// The piggy bank shows the chips from all rewards plus the chips that were saved from the player's bets.
void EventPageDataProvider::ShowBonusRound(const ProtoStickerCollection& collection) {
    const MetaServices& services = Services();
    const auto context = services.Player->StickerBook()->LootContextOf(collection);
    std::vector<Sim::PotentialLoot> rewards = Sim::PreviewLoot(*collection.Loot, context);
    for (Sim::PotentialLoot& loot : rewards)
        if (loot.lootType == LootType::PrizeBox) loot.LowerRange = loot.UpperRange = 0; // hides the number of boxes
    if (const auto& more = collection.BonusRoundData->Loot)
        std::ranges::move(Sim::PreviewLoot(*more, New<LootMetaSimContext>(services.Player)),
                          std::back_inserter(rewards));

    int32_t lower = Sim::Meta::BonusRounds::SavedChipsFor(collection, *services.Player), upper = lower;
    for (Sim::PotentialLoot& loot : rewards) {
        if (loot.ProtoID == Resources::Chips) {
            lower += loot.LowerRange;
            upper += loot.UpperRange;
            continue;
        }
        if (loot.ProtoID == Resources::Diamonds)
            if (const auto* icon =
                    services.Content<ProtoResource>(loot.ProtoID)->AlternativeIcon.Find("bonus_round_diamond"))
                loot.ImageResourceId = *icon;
        BonusRoundLootItems->Add(
            New<PotentialLootItemData>(services.Actions, BonusRoundLootItems->Count(), loot,
                                       LootDisplay{.ParentID = loot.ProtoID, .HidesUncertainAmount = true}));
    }
    const auto chips = services.Content<ProtoResource>(Resources::Chips);
    BonusRoundPiggyLootItem->Add(New<PotentialLootItemData>(services.Actions, Resources::Chips, chips->Icon, lower,
                                                            upper, TextOf(chips->FriendlyName),
                                                            TextOf(chips->FriendlyDescription)));
}

// Called after rewards have been shown.
void EventPageDataProvider::OnSimpleRewardsClosed() {
    if (!_event || _isOpeningBox) return;
    RefreshStickers();
    TurnInSequenceRunning->Set(false);
    if (PostGameMode->Value()) {
        if (_isOpen) Trigger("event_popup_close"); // otherwise, the action could close another event's popup
        return;
    }
    const int32_t done = _event->CurrentRewardsTrackNodeIndex();
    _track.Center({done, done + 1});
    _track.ShowProgress();
    if (const std::string* bar = _event->CurrentProgressImageFields().Find("progress_bar"))
        ProgressBarTexture->Set(*bar);
    Boosted->Set(IsBoosted());
}

void EventPageDataProvider::CloseBonusRoundMainScreen() {
    Trigger("event_bonus_round_popup_close");
    Trigger("set_global_powerup_position");
    if (!std::exchange(EventStickers->IsTurnInRunningBonusRound, false)) return;
    UpdateEventProgress(false);
    OnSimpleRewardsClosed();
    SetBonusRoundStickerProgress();
    Trigger("update_hud_resources_instant");
}

void EventPageDataProvider::OnBonusRoundPiggyRewardClick() {
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = Translated("Chips");
    tip->Message = Translated("<color=#6A0DAD><b>BET MORE</b></color> to increase this prize <color=#6A0DAD>");
    Services().Panels().ActivateTapTip("bonus_round_piggy_chip", tip);
}

// The boost.

bool EventPageDataProvider::IsBoosted() const {
    const auto boost =
        Services().Resolver->GetOrDefaultByID<ProtoGlobalPowerup>(HardCodedProtoIDs::GlobalPowerups::EventBoost);
    return boost && Services().Player->GlobalPowerups()->IsPowerupActive(boost);
}

// Explains the boost before the store opens, unless the player has seen the explanation recently.
void EventPageDataProvider::OnBoostButtonClicked() {
    if (!ShowBoostInfoPage->Value() && _event && _event->ShouldShowBoostInfoPage()) {
        ShowBoostInfoPage->Set(true);
        Services().Commands->Dispatch(New<SeenBoostInfoPageCmd>());
        return;
    }
    ShowBoostInfoPage->Set(false);
    Trigger("enter_store_state", std::string("powerups"));
    Trigger("event_popup_close");
}

// Returns the event's room in the last open casino, or in the first casino if none is open.
static CameraMoveParam PlaceOf(const ProtoScheduledEvent& event, const MetaSimulation& sim) {
    CameraMoveParam place;
    for (const auto& room : event.Rooms)
        for (const Ref<AdventurePoint>& each : sim.AdventureManager()->GetAdventurePoints(room->AdventurePoint.Proto()))
            if (!place.Casino || each->IsOpen())
                place = {.Casino = each, .ZidorRoom = room->Room.Proto(), .Time = 0.25f};
    return place;
}

void EventPageDataProvider::OnPlayButtonTapped() {
    if (_event && _event->Proto())
        Trigger("drevask_strip_select_casino", PlaceOf(*_event->Proto(), *Services().Player));
    Trigger("event_popup_close");
}

} // namespace Brackwen::Client
