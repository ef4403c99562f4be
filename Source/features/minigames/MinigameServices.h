#pragma once
// The interface through which the minigames access other parts of the client. It is an optional service in the
// container.
#include <string>

namespace Brackwen::Client {

// Runs slot machines on the screen. The machines access the rest of the game through a SlotsGameApiContract.
class ISlotsEngine {
public:
    virtual ~ISlotsEngine() = default;
    virtual void StartSlots(const std::string& gameID) = 0;
    virtual void StopSlots() = 0;
    virtual bool CloseDialog() = 0; // closes the machine's paytable or other dialog; false if none is open
};

} // namespace Brackwen::Client
