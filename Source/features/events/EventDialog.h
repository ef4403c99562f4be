#pragma once
// A dialog of a live event. While the dialog is open, the street noise sounds close instead of distant.
//
//     {"type": "EventDialog", "ClosesOn": ["event_popup_close"], "BackAction": "event_popup_close",
//      "ShowSoundEvent": "Play_ui_event_winter_2021_motd_in", "HideSoundEvent": "Play_ui_event_winter_2021_motd_out"}
#include "features/ActionDialog.h"

namespace Brackwen::Client {

class EventDialog : public ActionDialog {
public:
    static void Describe(DescriptionOf<EventDialog>& type);

    void Show() override;
    void Hide() override;

private:
    void Post(std::initializer_list<const char*> sounds) const;
};

} // namespace Brackwen::Client
