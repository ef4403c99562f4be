#include "features/stickers/StickerBookDataProvider.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/prebingo/PrebingoEvents.h"
#include "features/prebingo/paytable/PayTableDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventurePoint.h"
#include "game/clubs/Guild.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(StickerDetailedView, NamedModelCollection, Sticker, GotoEnabled, RequestOrDonateStickersFeatureEnabled,
               RequestEnabled, CancelEnabled, WaitingForRequestUpdate)

void StickerBookDataProvider::Describe(DescriptionOf<StickerBookDataProvider>& type) {
    using Self = StickerBookDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, StartingIndex, FriendlyCurrentIndex, PagesCount, StickerCollectionPreview, StickerDetails,
            ShowStickerDetails, InGuild, ShowNext, ShowPrevious, PipNextArrow, PipPrevArrow)
}

void StickerBookDataProvider::Initialize(const Ref<IIntent>& intent) {
    StickerCollectionPreview = New<StickerCollectionModel>(Services());
    const Ref<Container> services = _container.Lock();
    StickerDetails = New<StickerDetailedView>(Services(), services->TryResolve<IDeepLinks>());
    const auto misc = Services().Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    StickerDetails->RequestOrDonateStickersFeatureEnabled->Set(misc->StickersConfig &&
                                                               misc->StickersConfig->RequestAndDonateEnabled());
    UpdateStickerRequestButtons();
    const auto book = intent.As<StickerBookIntent>();
    if (!book) return;
    for (const Ref<AdventurePoint>& casino : book->AdventurePoints)
        if (casino->CurrentStickerCollection()) _pages.push_back(casino);
    std::ranges::stable_sort(_pages, {}, [](const Ref<AdventurePoint>& casino) {
        return std::max(casino->CurrentStickerCollection()->SortValue, -1);
    });
    PagesCount->Set(static_cast<int32_t>(_pages.size()));
    const auto opened = std::ranges::find(_pages, book->ShowAdventurePointCollection);
    StartingIndex->Set(opened == _pages.end() ? 0 : static_cast<int32_t>(opened - _pages.begin()));
    ShowCollection(StartingIndex->Value());
    DeferredClient::ForgetTask(UpdateGuildRequests(false));
}

void StickerBookDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = StickerBookDataProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _actions.On(actions, "Next", this, [](Self& self) { self.TurnTo(self._shownIndex + 1); });
    _actions.On(actions, "Previous", this, [](Self& self) { self.TurnTo(self._shownIndex - 1); });
    _actions.On(actions, "refresh_collection_pages", this, [](Self& self) {
        self.TurnTo(self._shownIndex);
        if (self.ShowStickerDetails->Value()) self.StickerDetails->Sticker->RefreshAmount();
    });
    _actions.On(actions, "sticker_collection_changed", this, &Self::ShowCollection);
    _actions.On(actions, "show_sticker_details", this, &Self::ShowDetails);
    _actions.On(actions, "hide_sticker_details", this, [](Self& self) { self.ShowStickerDetails->Set(false); });
    _actions.On(actions, "show_sticker_collection_details", this, &Self::ShowPaytable);
    _actions.On(actions, "request_sticker_from_club", this, &Self::OnRequestStickerFromClub);
    _actions.On(actions, "cancel_sticker_request", this, &Self::OnCancelStickerRequest);
    _actions.On(actions, "show_tap_tip", this, &Self::OnShowRequestTapTip);
    _actions.On(actions, "guild_leave", this, &Self::UpdateStickerRequestButtons);
    _actions.On(actions, "star_up_finished", this, [](Self& self) {
        self.TurnTo(self._shownIndex);
        self.Services().Actions->TryTriggerAction("refresh_star_info_cta");
    });
    for (const Ref<AdventurePoint>& casino : _pages) _starsBefore.push_back(casino->Stars);
    _container.Lock()->Resolve<ToasterManager>()->PauseToasters(RefTo(this));
}

void StickerBookDataProvider::OnRemove() {
    _container.Lock()->Resolve<ToasterManager>()->ResumeToasters(RefTo(this));
    _actions.UnsubscribeAll();
    for (size_t page = 0; page < _pages.size(); ++page)
        if (_pages[page]->Stars > _starsBefore[page]) {
            PublishGlobal(Sim::ClientEventDomains::Presentation(), StickerBookClosedOnStarUpEvent{_pages[page]});
            break;
        }
    MetaDataProvider::OnRemove();
}

void StickerBookDataProvider::TurnTo(int32_t index) {
    if (index >= 0 && index < PagesCount->Value()) ShowCollection(index);
}

void StickerBookDataProvider::ShowCollection(int32_t index) {
    const int32_t pages = PagesCount->Value();
    if (index < 0 || index >= pages)
        return QzLogger::LogWarning("StickerBookDataProvider",
                                    "Cannot display collection index {0}, there are {1} collections available to show.",
                                    index, pages);
    const auto page = [&](int32_t at) { return _pages[static_cast<size_t>(at)]; };
    _shownIndex = index;
    Services().Actions->TryTriggerAction("drevask_strip_camera_move_to",
                                         CameraMoveParam{.Casino = page(index), .Time = 0.25f});
    StickerCollectionPreview->Set(page(index), index);
    FriendlyCurrentIndex->Set(index + 1);
    ShowNext->Set(index < pages - 1);
    ShowPrevious->Set(index > 0);
    PipNextArrow->Set(ShowNext->Value() && page(index + 1)->IsStickerCollectionComplete());
    PipPrevArrow->Set(ShowPrevious->Value() && page(index - 1)->IsStickerCollectionComplete());
}

void StickerBookDataProvider::ShowDetails(const Value& param) {
    const auto sticker = ModelParam<StickerModel>(param);
    if (!sticker) return;
    StickerDetails->Set(*sticker);
    UpdateStickerRequestButtons();
    ShowStickerDetails->Set(true);
}

void StickerDetailedView::Set(const StickerModel& sticker) {
    Sticker->Set(sticker);
    GotoEnabled->Set(_links && !sticker.IsCompleted->Value() && !sticker.Proto->DeepLinkURI.empty());
}

bool StickerDetailedView::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "Goto" && _links && Sticker->Proto && !Sticker->Proto->DeepLinkURI.empty()) {
        _actions->TryTriggerAction("close_sticker_collection");
        _links->OpenLink(Sticker->Proto->DeepLinkURI, {});
    }
    return NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

void StickerBookDataProvider::ShowPaytable(const Value& param) {
    const auto collection = ModelParam<StickerCollectionModel>(param);
    const auto room = collection ? collection->ProtoStickerCollection->ZidorRoom.Proto() : nullptr;
    if (!room) return;
    const auto paytable = New<PayTableIntent>();
    paytable->ZidorRoom = room;
    Services().Panels().Open<PayTableDataProvider>(paytable);
}

} // namespace Brackwen::Client
