#include "features/prebingo/PreZidorRoomSelectDataProvider.h"

#include "core/events/Publish.h"
#include "core/injection/Container.h"
#include "engine/device/Device.h"
#include "game/EventDomains.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

#include <charconv>

namespace Brackwen::Client {

QZ_SCREEN_DATA(RoomDetails, NamedModelCollection, FriendlyName, FriendlyDescription, LockedDescription, Image,
               LockedImage)

static constexpr const char* cIsChoiceSaved = "room_selection_saved_this_session";
static constexpr int32_t cCelebrationStep = 2000; // milliseconds

void PreZidorRoomSelectDataProvider::Describe(DescriptionOf<PreZidorRoomSelectDataProvider>& type) {
    using Self = PreZidorRoomSelectDataProvider;
    type.Base<CasinoDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Rooms, CurrentRoomSelection, CurrentRoomSelectionDescription, ShowEventBanner)
    type.InjectsIfThere(&Self::_downloads);
}

void PreZidorRoomSelectDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto opened = intent.As<PreZidorIntent>();
    if (!opened) return;
    SetCasino(opened->AdventurePoint);
    ShowEventBanner->Set(std::ranges::none_of(_adventurePoint->ActiveZidorRooms,
                                              [](const auto& room) { return room.first->RoomEvent.HasValue(); }));
    AddRooms();
    CurrentSelectedScrollIndex = ChooseFirstRoom(opened->ZidorRoomProto);
    MarkAllRoomUnlocksAsSeen();
}

void PreZidorRoomSelectDataProvider::AddRooms() {
    auto shown = _gearUtils->GetListActiveRoomHasFinishedToDownloadAB(*_adventurePoint);
    std::ranges::stable_sort(shown, {}, [](const auto& room) { return room->LayoutSortOrder; });
    const RoomSelectionModel::Services services{Player(), _actionRegistry, _downloads};
    for (const auto& room : shown)
        Rooms->Add(New<RoomSelectionModel>(room.Proto(), _adventurePoint, Rooms->Count(), services));
}

std::vector<Ref<ProtoZidorRoom>> PreZidorRoomSelectDataProvider::UncelebratedRooms() const {
    auto rooms = _adventurePoint->GetUnlockedRooms();
    std::erase_if(rooms, [this](const Ref<ProtoZidorRoom>& room) {
        const auto* state = _adventurePoint->ActiveZidorRooms.Find(room);
        return !state || (*state)->HasSeenRoomSelectRoomUnlock;
    });
    return rooms;
}

// Returns the index of the room to show first. This is the `wanted` room, or else a newly unlocked room, or else the
// player's last room. After a long absence, it is the first room instead of the player's last room.
int32_t PreZidorRoomSelectDataProvider::ChooseFirstRoom(const Ref<ProtoZidorRoom>& wanted) {
    const auto uncelebrated = UncelebratedRooms();
    const auto first = wanted ? wanted : uncelebrated.empty() ? nullptr : uncelebrated.back();
    if (first) {
        const int32_t index = GetRoomIndex(first->ProtoID());
        const auto shown = RoomAt(index);
        const bool isNewlyUnlocked = std::ranges::count(uncelebrated, first) != 0;
        if (isNewlyUnlocked && shown && shown->Proto == first)
            DeferredClient::ForgetTask(PlayRoomUnlockAnimation(shown));
        return index;
    }
    int64_t lastClosed = 0; // time at which the player last closed the game, in ticks
    const std::string saved = _preferences->GetText(EnginePrefsDrivenConfig::cLastSavedSessionTime_PrefKey);
    std::from_chars(saved.data(), saved.data() + saved.size(), lastClosed);
    const bool wasClosedRecently = _clock->UtcNow().Ticks() - lastClosed < Misc().RoomSelectionSaveDuration.ticks;
    if (_preferences->GetInt(cIsChoiceSaved) != 1 && !wasClosedRecently) return 0;
    _preferences->SetInt(cIsChoiceSaved, 1);
    return GetRoomIndex(_preferences->GetInt(RoomPreference()));
}

void PreZidorRoomSelectDataProvider::MarkAllRoomUnlocksAsSeen() {
    const auto uncelebrated = UncelebratedRooms();
    for (const Ref<ModelBase>& each : *Rooms) {
        const auto room = each.Cast<RoomSelectionModel>();
        if (room->IsOpen() && (uncelebrated.empty() || room->Proto != uncelebrated.back())) room->SetUnlocked(true);
    }
    for (const auto& room : uncelebrated) {
        const auto seen = New<SeenRoomUnlockCmd>();
        seen->AdventurePointRef = _adventurePoint;
        seen->ZidorRoom = room;
        seen->HasSeenRoomUnlockInterstitial = seen->HasSeenRoomSelectRoomUnlock = true;
        seen->HasSeenStarUpRoomUnlock = seen->HasSeenCardSelectRoom = true;
        _commandDispatcher->Dispatch(seen);
    }
}

Task<> PreZidorRoomSelectDataProvider::PlayRoomUnlockAnimation(Ref<RoomSelectionModel> room) {
    co_await _sequencer->ScaledDelay(cCelebrationStep);
    room->ShowUnlockAnim->Set(true);
    co_await _sequencer->ScaledDelay(cCelebrationStep);
    room->SetUnlocked(true);
    if (RoomAt(CurrentSelectedScrollIndex) == room) ShowDetails(room);
}

void PreZidorRoomSelectDataProvider::OnStarUpEventComplete(const StickerBookClosedOnStarUpEvent&) {
    for (const Ref<ModelBase>& each : *Rooms) {
        const auto room = each.Cast<RoomSelectionModel>();
        room->SetUnlocked(room->IsOpen());
    }
    ShowDetails(RoomAt(CurrentSelectedScrollIndex));
    MarkAllRoomUnlocksAsSeen();
}

void PreZidorRoomSelectDataProvider::OnAdd() {
    using Self = PreZidorRoomSelectDataProvider;
    CasinoDataProvider::OnAdd();
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &Self::OnStarUpEventComplete});
    _actions.On(_actionRegistry, this,
                {{"room_selection_scrolled_to", &Self::OnRoomSelectionScrolledTo},
                 {"zidor_room_selected", &Self::OnZidorRoomSelected},
                 {"show_paytable", &Self::OnShowRoomPaytable}});
}

void PreZidorRoomSelectDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    CasinoDataProvider::OnRemove();
}

void PreZidorRoomSelectDataProvider::SendShowEvent() {
    PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorRoomSelectDialogShown{_adventurePoint});
}

void PreZidorRoomSelectDataProvider::ScrollToSelection(int32_t index) {
    CurrentSelectedScrollIndex = index;
    _actionRegistry->TryTriggerAction("scroll_to_room_selection", index);
}

int32_t PreZidorRoomSelectDataProvider::GetRoomIndex(int32_t protoID) const {
    for (int32_t i = 0; i < Rooms->Count(); ++i)
        if (Rooms->At<RoomSelectionModel>(i)->Proto->ProtoID() == protoID) return i;
    return 0;
}

Ref<RoomSelectionModel> PreZidorRoomSelectDataProvider::RoomAt(const Value& index) const {
    const int32_t place = index.Is<int32_t>() ? index.As<int32_t>() : -1;
    return place >= 0 && place < Rooms->Count() ? Rooms->At<RoomSelectionModel>(place) : nullptr;
}

// Pages start at 1. Page 0 means that no room is centred.
void PreZidorRoomSelectDataProvider::OnRoomSelectionScrolledTo(int32_t page) {
    CurrentSelectedScrollIndex = std::max(page - 1, 0);
    ShowDetails(RoomAt(page - 1));
}

void PreZidorRoomSelectDataProvider::ShowDetails(const Ref<RoomSelectionModel>& room) {
    if (!room) {
        CurrentRoomSelectionDescription->Set("");
        return;
    }
    CurrentRoomSelection->FriendlyName->Set(room->FriendlyName->Value());
    CurrentRoomSelection->FriendlyDescription->Set(room->FriendlyDescription->Value());
    CurrentRoomSelection->LockedDescription->Set(room->LockedDescription->Value());
    CurrentRoomSelection->Image->Set(room->Proto->RoomImage);
    CurrentRoomSelection->LockedImage->Set(room->Proto->LockedRoomImage);
    CurrentRoomSelectionDescription->Set(room->ComingSoon->Value() ? Translated("Coming Soon!")
                                         : room->Unlocked->Value() ? room->FriendlyDescription->Value()
                                                                   : room->LockedDescription->Value());
}

void PreZidorRoomSelectDataProvider::OnZidorRoomSelected(const Value& index) {
    const auto room = RoomAt(index);
    if (!room) return;
    if (room->ComingSoon->Value()) return ShowUnavailable(room->Proto->ComingSoonTemplate, nullptr);
    if (room->NeedsDownload->Value()) return DownloadRoom(room);
    if (room->IsDownloading->Value()) return;
    if (room->IsOpen()) { // true even if the room still looks locked because its unlock animation hasn't played yet
        _audio->PostEvent(room->Proto->RoomSelectSound);
        return DeferredClient::ForgetTask(EnterRoom(room->Proto));
    }
    _audio->PostEvent("Play_ui_cant_do");
    const auto intent = New<PreZidorRoomUnavailableRoomIntent>();
    intent->AdventurePoint = _adventurePoint;
    intent->LockedDescription = room->WhyLocked();
    ShowUnavailable(room->Proto->LockedInfoTemplate, intent);
}

Task<> PreZidorRoomSelectDataProvider::EnterRoom(Ref<ProtoZidorRoom> room) {
    if (_choices) co_await _choices->ReportRoom(room);
    if (!OwningService()) co_return; // the screen has closed in the meantime
    _actionRegistry->TryTriggerAction(
        "drevask_strip_camera_zoom_in",
        CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedInFull, .Casino = _adventurePoint, .ZidorRoom = room});
}

// Asks the player first, unless the device is on Wi-Fi, because downloads may cost money on a mobile network.
void PreZidorRoomSelectDataProvider::DownloadRoom(const Ref<RoomSelectionModel>& room) {
    if (Engine::Device::ThisOne().GetReachability() == Engine::Reachability::LocalArea) return room->StartDownload();
    _panels.Lock()->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, BuiltInLocStrings::DOWNLOAD,
                                              BuiltInLocStrings::DOWNLOAD_WARNING, false, StackInsertPosition::Active,
                                              {{.ButtonText = TextOf(BuiltInLocStrings::YES),
                                                .ButtonCallback = [room] { room->StartDownload(); },
                                                .IsDefaultAction = true},
                                               {.ButtonText = TextOf(BuiltInLocStrings::CANCEL)}});
}

void PreZidorRoomSelectDataProvider::ShowUnavailable(const std::string& panelId, const Ref<IIntent>& intent) {
    _panels.Lock()->ActivatePanel(panelId, UILayerId::LocalPopupLayer5,
                                  {{&TypeOf<PreZidorRoomUnavailableDataProvider>(), intent}});
}

void PreZidorRoomSelectDataProvider::OnShowRoomPaytable(const Ref<ProtoZidorRoom>& room) { ShowPaytable(room); }

void PreZidorRoomUnavailableDataProvider::Describe(DescriptionOf<PreZidorRoomUnavailableDataProvider>& type) {
    using Self = PreZidorRoomUnavailableDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, LockedDescription, CasinoName, CasinoStarsModel)
}

void PreZidorRoomUnavailableDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto unavailable = intent.As<PreZidorRoomUnavailableRoomIntent>();
    if (!unavailable) return;
    LockedDescription->Set(unavailable->LockedDescription);
    CasinoName->Set(Translated(unavailable->AdventurePoint->Proto()->FriendlyName));
    CasinoStarsModel->SetCasino(unavailable->AdventurePoint);
}

} // namespace Brackwen::Client
