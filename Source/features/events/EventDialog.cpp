#include "features/events/EventDialog.h"

#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

void EventDialog::Describe(DescriptionOf<EventDialog>& type) {
    type.Base<ActionDialog>();
    type.Constructor<>();
}

void EventDialog::Post(std::initializer_list<const char*> sounds) const {
    for (const char* sound : sounds)
        if (_audio) _audio->PostEvent(sound);
}

void EventDialog::Show() {
    ActionDialog::Show();
    Post({"Play_ambience_street_loop_close", "Stop_ambience_street_loop_distant", "Stop_ambience_helicopter"});
}

void EventDialog::Hide() {
    Post({"Play_ambience_street_loop_distant", "Stop_ambience_street_loop_close"});
    ActionDialog::Hide();
}

} // namespace Brackwen::Client
