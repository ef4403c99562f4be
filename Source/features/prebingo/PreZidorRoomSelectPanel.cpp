#include "features/prebingo/PreZidorRoomSelectPanel.h"

#include "engine/ui/DescribeComponent.h"
#include "features/prebingo/PreZidorRoomSelectDataProvider.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

void PreZidorRoomSelectPanel::Describe(DescriptionOf<PreZidorRoomSelectPanel>& type) {
    using Self = PreZidorRoomSelectPanel;
    type.Base<PrebingoPanel>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _roomScroller, _bookendTemplate, _dialogTransition, _backButtonOutro)
    type.Method("OnRoomsScrollViewPopulate", &Self::OnRoomsScrollViewPopulate);
}

void PreZidorRoomSelectPanel::Created() {
    PrebingoPanel::Created();
    _roomScroller->PageChanged.Add({this, &PreZidorRoomSelectPanel::OnSelection});
}

void PreZidorRoomSelectPanel::Listen() {
    On("Close", this, &PreZidorRoomSelectPanel::OnClose);
    On("enter_pre_zidor_room", this, &PreZidorRoomSelectPanel::CloseWithoutAction);
    On("scroll_to_room_selection", this, &PreZidorRoomSelectPanel::OnScrollTo);
}

void PreZidorRoomSelectPanel::Show() {
    PrebingoPanel::Show();
    _audio->PostEvent("Play_ui_high_roller_room_select_01");
    if (const auto rooms = GetDataProvider<PreZidorRoomSelectDataProvider>()) rooms->SendShowEvent();
}

void PreZidorRoomSelectPanel::OnClose() {
    if (AreActionsComplete() || IsUnderAnotherDialog(*_panels.Lock())) return;
    Trigger("leaving_pre_zidor_room_select");
    Trigger("drevask_strip_camera_zoom_out", CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedOut});
    Trigger("set_metahud_roundels_layer", 5);
    CloseWithoutAction();
}

void PreZidorRoomSelectPanel::OnBackButtonPressed() {
    if (_dialogTransition && _backButtonOutro) _dialogTransition->HideDirector = _backButtonOutro;
    PrebingoPanel::OnBackButtonPressed();
}

// The binder appends new rooms to the row, so the bookend has to be moved to the end each time.
void PreZidorRoomSelectPanel::OnRoomsScrollViewPopulate() {
    if (_bookend)
        _bookend->SetParent(_roomScroller->_content.Get());
    else if (_bookendTemplate)
        _bookend = _bookendTemplate->Instantiate(_roomScroller->_content.Get()).Get();
    if (const auto rooms = GetDataProvider<PreZidorRoomSelectDataProvider>())
        Trigger("scroll_to_room_selection", rooms->CurrentSelectedScrollIndex);
}

void PreZidorRoomSelectPanel::OnScrollTo(int32_t page) {
    const int32_t before = _roomScroller->Page();
    _roomScroller->GoToPage(page, State() != TransitionState::revealed);
    if (_roomScroller->Page() == before) OnSelection(before);
}

// The data provider counts pages from 1. Its page 0 means that no room is centred.
void PreZidorRoomSelectPanel::OnSelection(int32_t page) { Trigger("room_selection_scrolled_to", page + 1); }

} // namespace Brackwen::Client
