#pragma once
#include "screens/EngineNames.h"

namespace Brackwen::Client {

// The string of a bow that a character carries. The character's animations say when a hand draws it.
class IBowstring {
public:
    virtual ~IBowstring() = default;
    virtual void GrabBowstring(SceneObject* hand) = 0;
    virtual void ReleaseBowstring() = 0;
};

} // namespace Brackwen::Client
