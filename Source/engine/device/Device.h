#pragma once
// The device that the game runs on.
//
//     Device device = Device::ThisOne();
//     device.Network = Reachability::None;      // simulates a device that is offline
//     if (device.GetReachability() == Reachability::None) …
#include <cstdint>
#include <optional>
#include <string>

namespace Qz::Engine {

enum class Reachability : int32_t { None, CarrierData, LocalArea };

struct Device {
    static Device ThisOne();

    std::string Model;
    std::string System;   // operating system with its version
    std::string Language; // such as "de-DE"
    int32_t MemoryMegabytes = 0;
    std::string Processor; // name of the processor model
    int32_t ProcessorMegahertz = 0;
    float DiagonalInches = 0; // diagonal of the screen; 0 on a computer
    bool IsTablet() const noexcept { return DiagonalInches >= 6.8f; }

    std::optional<Reachability> Network; // overrides the detected network state, unless empty
    Reachability GetReachability() const;
};

// Opens an address in the system's browser or app store.
void OpenInBrowser(const std::string& address);

void CopyToClipboard(const std::string& text);

} // namespace Qz::Engine
