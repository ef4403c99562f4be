#pragma once
// The interface through which the minigames use other parts of the client. It is a service of the container; the
// minigames also work without it.
#include <string>

namespace Brackwen::Client {

// Runs slot machines on the screen. They get everything that belongs to the game from a SlotsGameApiContract.
class ISlotsEngine {
public:
    virtual ~ISlotsEngine() = default;
    virtual void StartSlots(const std::string& gameID) = 0;
    virtual void StopSlots() = 0;
    virtual bool CloseDialog() = 0; // closes the machine's paytable or other dialog; false if none is open
};

} // namespace Brackwen::Client
