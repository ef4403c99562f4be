#pragma once
// The lobby's quests. They open on the given page: "Daily", "Weekly", "Achievement" or "Event".
#include "features/lobby/PanelSubstate.h"

namespace Brackwen::Client {

class QuestsSubstate final : public PanelSubstate {
public:
    explicit QuestsSubstate(const Ref<Container>& services);

    void EnterSubstate(const std::string& page); // the daily ones for any other name
    void LeaveSubstate();
};

} // namespace Brackwen::Client
