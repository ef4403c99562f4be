#pragma once
#include "screens/EngineNames.h"

namespace Brackwen::Client {

// The string of a character's bow. Events in the character's animations grab and release it.
class IBowstring {
public:
    virtual ~IBowstring() = default;
    virtual void GrabBowstring(SceneObject* hand) = 0;
    virtual void ReleaseBowstring() = 0;
};

} // namespace Brackwen::Client
