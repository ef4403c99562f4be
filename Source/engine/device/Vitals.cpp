#include "engine/device/Vitals.h"

#include "runtime/Heap.h"

#include <ctime>
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace Qz::Engine {

// Returns the first line of a system file, or an empty string if the file can't be read.
static std::string ReadFact(const std::filesystem::path& file) {
    std::string fact;
    std::getline(std::ifstream(file), fact);
    return fact;
}

// Reads a line such as "MemAvailable:   123 kB".
static int64_t ReadAvailableBytes() {
    std::ifstream facts("/proc/meminfo");
    int64_t kilobytes = 0;
    for (std::string word; facts >> word;)
        if (word == "MemAvailable:" && facts >> kilobytes) break;
    return kilobytes * 1024;
}

static int64_t ReadResidentBytes() {
    int64_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * ::sysconf(_SC_PAGESIZE);
}

static void ReadBattery(Vitals& vitals) {
    std::error_code none;
    for (const auto& supply : std::filesystem::directory_iterator("/sys/class/power_supply", none)) {
        if (ReadFact(supply.path() / "type") != "Battery") continue;
        if (double percent = 0; std::ifstream(supply.path() / "capacity") >> percent)
            vitals.BatteryLevel = percent / 100;
        std::string state = ReadFact(supply.path() / "status");
        if (state == "Not charging") state = "NotCharging";
        if (!state.empty()) vitals.BatteryState = state;
        return;
    }
}

Vitals Vitals::Read() {
    const Heap heap = Heap::Read();
    timespec boot{};
    ::clock_gettime(CLOCK_BOOTTIME, &boot);
    Vitals vitals{.HeapUsed = heap.used,
                  .HeapReserved = heap.reserved,
                  .Memory = ReadResidentBytes(),
                  .FreeMemory = ReadAvailableBytes(),
                  .Uptime = TimeSpan{boot.tv_sec * TimeSpan::cTicksPerSecond + boot.tv_nsec / 100}};
    ReadBattery(vitals);
    return vitals;
}

} // namespace Qz::Engine
