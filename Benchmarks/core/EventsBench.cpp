// Measures publishing an event, compared with calling the same number of functions from a list. The counter
// `allocations` is the number of allocations per event. The expected value is 1, for the event itself.
#include "core/events/Publish.h"
#include "core/events/Subscriber.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <functional>
#include <new>

static thread_local int64_t sAllocations = 0;

void* operator new(size_t size) {
    ++sAllocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

using namespace Qz;
using namespace Qz::Core;

namespace {

struct Scored {
    int64_t points;
};

class Player : public Object, public IEventPublisher {
public:
    Ref<DirectEventDispatcher> EventDispatcher() const override { return _dispatcher; }

private:
    Ref<DirectEventDispatcher> _dispatcher = New<DirectEventDispatcher>();
};

struct Hud : Object {
    void OnScored(const Scored& event) { points += event.points; }
    int64_t points = 0;
    Subscriber subscriber;
};

template<class Action> void Measure(benchmark::State& state, const Action& action) {
    const int64_t before = sAllocations;
    for (auto _ : state) action();
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(sAllocations - before), benchmark::Counter::kAvgIterations);
}

std::vector<Ref<Hud>> MakeHuds(int64_t count) {
    std::vector<Ref<Hud>> huds;
    while (count-- > 0) huds.push_back(New<Hud>());
    return huds;
}

void PublishEvent(benchmark::State& state) {
    const Ref<Player> player = New<Player>();
    const auto huds = MakeHuds(state.range(0));
    for (const auto& hud : huds) hud->subscriber.Subscribe(player, {hud, &Hud::OnScored});
    Measure(state, [&] { Publish(player, Scored{1}); });
}

void CallFunctions(benchmark::State& state) {
    const auto huds = MakeHuds(state.range(0));
    std::vector<std::function<void(const Scored&)>> functions;
    for (const auto& hud : huds)
        functions.push_back([weak = WeakRef<Hud>(hud)](const Scored& event) {
            if (const Ref<Hud> alive = weak.Lock()) alive->OnScored(event);
        });
    Measure(state, [&] {
        const auto event = std::make_shared<Scored>(Scored{1});
        for (const auto& function : functions) function(*event);
    });
}

} // namespace

BENCHMARK(PublishEvent)->Arg(1)->Arg(100);
BENCHMARK(CallFunctions)->Arg(1)->Arg(100);
