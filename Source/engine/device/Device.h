#pragma once
// The device that the game runs on.
//
//     Device device = Device::ThisOne();
//     device.Network = Reachability::None;      // tests, and players who want to stay offline
//     if (device.GetReachability() == Reachability::None) …
#include <cstdint>
#include <optional>
#include <string>

namespace Qz::Engine {

enum class Reachability : int32_t { None, CarrierData, LocalArea };

struct Device {
    static Device ThisOne();

    std::string Model;
    std::string System;   // with its version
    std::string Language; // "de-DE"
    int32_t MemoryMegabytes = 0;
    std::string Processor; // as it names itself
    int32_t ProcessorMegahertz = 0;
    float DiagonalInches = 0; // the size of the screen; 0 on a computer
    bool IsTablet() const noexcept { return DiagonalInches >= 6.8f; }

    std::optional<Reachability> Network; // empty: whatever the machine is connected to now
    Reachability GetReachability() const;
};

// Opens a web address in the player's own browser or store.
void OpenInBrowser(const std::string& address);

void CopyToClipboard(const std::string& text);

} // namespace Qz::Engine
