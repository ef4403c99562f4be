#pragma once
// The event for changes to the game as a whole, such as a pause. The program publishes it on the client's dispatcher.
//
//     PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::Paused});
#include "content/Names.h"

#include <cstdint>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Brackwen::Client {

enum class AppStateChange : int32_t { GainedFocus, LostFocus, Paused, Unpaused, Restarting, Restarted, Exiting };
void Describe(DescriptionOf<AppStateChange>& type);

struct AppStateChangedEvent {
    AppStateChange StateChange{};
    static void Describe(DescriptionOf<AppStateChangedEvent>& type);
};

} // namespace Brackwen::Client
