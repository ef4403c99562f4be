#include "features/services/debug/FPSDisplay.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "runtime/text/Format.h"

#include <cstdio>
#include <unistd.h>
#include <utility>

namespace Brackwen::Client {

QZ_COMPONENT(FPSDisplay, Component, _label)

namespace {

struct Megabytes {
    int64_t used = 0, total = 0;
};
Megabytes ReadMemoryUse() {
    long total = 0, used = 0; // in memory pages
    if (std::FILE* const file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%ld %ld", &total, &used) != 2) total = used = 0;
        std::fclose(file);
    }
    const int64_t page = ::sysconf(_SC_PAGESIZE);
    return {used * page / 1'000'000, total * page / 1'000'000};
}

} // namespace

void FPSDisplay::Update() {
    const Engine::Screen& screen = Engine::Screen::Of(*this);
    _deltaTime += (screen.FrameSeconds - _deltaTime) * 0.1f;
    if (!_label || _deltaTime <= 0) return;
    const Megabytes memory = ReadMemoryUse();
    if (memory.used < std::exchange(_used, memory.used)) ++_gcCount;
    _label->_text =
        Format("<b>{0:0.0} ms ({1:0.} fps) @{2} x {3}</b>\n"
               "<b><i>Used</i>: {4:n0} mb <i>Total</i>: {5:n0} mb <i>GC</i>: {6}</b>",
               _deltaTime * 1000, 1 / _deltaTime, screen.Size.x, screen.Size.y, memory.used, memory.total, _gcCount);
}

} // namespace Brackwen::Client
