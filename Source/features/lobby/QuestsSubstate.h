#pragma once
// The lobby's quests section. It opens on the given page: "Daily", "Weekly", "Achievement" or "Event".
#include "features/lobby/PanelSubstate.h"

namespace Brackwen::Client {

class QuestsSubstate final : public PanelSubstate {
public:
    explicit QuestsSubstate(const Ref<Container>& services);

    void EnterSubstate(const std::string& page); // unknown pages open the daily quests
    void LeaveSubstate();
};

} // namespace Brackwen::Client
