#pragma once
#include "screens/EngineNames.h"

namespace Brackwen::Client {

// Of a bow that a character carries: his animations say when a hand draws it.
class IBowstring {
public:
    virtual ~IBowstring() = default;
    virtual void GrabBowstring(SceneObject* hand) = 0;
    virtual void ReleaseBowstring() = 0;
};

} // namespace Brackwen::Client
