#pragma once
// The root of the client's navigation states. It starts with the front end, where the player signs in.
#include "client/boot/FrontEndState.h"

namespace Brackwen::Client {

class MainState final : public NavState {
public:
    explicit MainState(const Ref<Container>& services)
        : NavState(services), FrontEnd(New<FrontEndState>(RefTo(this), services)) {
        AddTransition("enter_front_end", FrontEnd);
        DoTransition("enter_front_end");
    }

    const Ref<FrontEndState> FrontEnd;
};

} // namespace Brackwen::Client
