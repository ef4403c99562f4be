#pragma once
// The interface through which the minigames use other parts of the client. It is a service of the container; the
// minigames also work without it.
#include <string>

namespace Brackwen::Client {

// Shows the reels of slot machines. It asks a SlotsGameApiContract for everything that isn't its own.
class ISlotsEngine {
public:
    virtual ~ISlotsEngine() = default;
    virtual void StartSlots(const std::string& gameID) = 0;
    virtual void StopSlots() = 0;
    virtual bool CloseDialog() = 0; // the paytable, or what else is over the machine; false if nothing does
};

} // namespace Brackwen::Client
