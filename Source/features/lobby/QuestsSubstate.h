#pragma once
// The lobby's quests. They open on the given page: "Daily", "Weekly", "Achievement" or "Event".
#include "features/lobby/PanelSubstate.h"

namespace Brackwen::Client {

class QuestsSubstate final : public PanelSubstate {
public:
    explicit QuestsSubstate(const Ref<Container>& services);

    void EnterSubstate(const std::string& page); // shows the daily quests if it doesn't know the page
    void LeaveSubstate();
};

} // namespace Brackwen::Client
