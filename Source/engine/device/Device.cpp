#include "engine/device/Device.h"

#include "runtime/io/Files.h"

#include <SDL2/SDL_clipboard.h>
#include <SDL2/SDL_misc.h>
#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

namespace Qz::Engine {

static std::string ReadModel(const utsname& names) {
    const std::string path = "/sys/devices/virtual/dmi/id/product_name";
    if (!FileExists(path)) return names.machine;
    std::string model = ReadTextFile(path);
    model.erase(model.find_last_not_of('\n') + 1);
    return model;
}

// Returns a property of the first processor, such as "model name".
static std::string ReadProcessorFact(std::string_view name) {
    std::ifstream facts("/proc/cpuinfo");
    for (std::string line; std::getline(facts, line);)
        if (const size_t colon = line.find(": "); line.starts_with(name) && colon != line.npos)
            return line.substr(colon + 2);
    return {};
}

// Converts the system's locale, such as "de_DE.UTF-8", to "de-DE".
static std::string ReadLanguage() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        std::string language = value ? value : "";
        language.erase(std::min(language.find_first_of(".@"), language.size()));
        std::ranges::replace(language, '_', '-');
        if (!language.empty()) return language == "C" || language == "POSIX" ? "en-US" : language;
    }
    return "en-US";
}

Device Device::ThisOne() {
    utsname names{};
    ::uname(&names);
    const int64_t bytes = int64_t{::sysconf(_SC_PHYS_PAGES)} * ::sysconf(_SC_PAGESIZE);
    return {.Model = ReadModel(names),
            .System = std::string(names.sysname) + " " + names.release,
            .Language = ReadLanguage(),
            .MemoryMegabytes = static_cast<int32_t>(bytes >> 20),
            .Processor = ReadProcessorFact("model name"),
            .ProcessorMegahertz = static_cast<int32_t>(std::atof(ReadProcessorFact("cpu MHz").c_str())),
            .DiagonalInches = 0,
            .Network = {}};
}

Reachability Device::GetReachability() const {
    if (Network) return *Network;
    ifaddrs* all = nullptr;
    if (::getifaddrs(&all) != 0) return Reachability::None;
    bool isConnected = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next)
        isConnected |= one->ifa_addr && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
    ::freeifaddrs(all);
    return isConnected ? Reachability::LocalArea : Reachability::None;
}

void OpenInBrowser(const std::string& address) { SDL_OpenURL(address.c_str()); }

void CopyToClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

} // namespace Qz::Engine
