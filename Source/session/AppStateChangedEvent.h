#pragma once
// Published on the client's dispatcher when the state of the whole app changes, for example when it is paused.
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
