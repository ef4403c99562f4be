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
    Post({"Play_ambience_street_loop_close", "Stop_ambience_street_loop_distant", "Stop_ambience_helicopter"});
    ActionDialog::Show();
}

void EventDialog::Hide() {
    ActionDialog::Hide();
    Post({"Play_ambience_street_loop_distant", "Stop_ambience_street_loop_close"});
}

} // namespace Brackwen::Client
