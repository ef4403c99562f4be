// Measures the runtime's objects, delegates and reflection, compared with plain C++.
#include "runtime/types/Delegate.h"
#include "runtime/types/Describe.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <memory>

using namespace Qz;

namespace {

struct Plain {
    virtual ~Plain() = default;
    int coins = 5;
};
struct Counted : Object {
    int coins = 5;
    void Add(int n) { coins += n; }
    static void Describe(DescriptionOf<Counted>& type) { type.Field("coins", &Counted::coins); }
};

void MakeObject(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(New<Counted>());
}
void MakeSharedPtr(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(std::make_shared<Plain>());
}

void CallDelegate(benchmark::State& state) {
    auto target = New<Counted>();
    auto call = WeakDelegate(target, &Counted::Add);
    for (auto _ : state) call(1);
    benchmark::DoNotOptimize(target->coins);
}
void CallStdFunction(benchmark::State& state) {
    auto target = std::make_shared<Plain>();
    std::function<void(int)> call = [weak = std::weak_ptr(target)](int n) {
        if (auto alive = weak.lock()) alive->coins += n;
    };
    for (auto _ : state) call(1);
    benchmark::DoNotOptimize(target->coins);
}

void ReadFieldAsValue(benchmark::State& state) {
    auto object = New<Counted>();
    const Field& field = *TypeOf<Counted>().FindField("coins");
    for (auto _ : state) benchmark::DoNotOptimize(field.Read(*object).As<int>());
}
void ReadFieldAtOffset(benchmark::State& state) {
    auto object = New<Counted>();
    const Field& field = *TypeOf<Counted>().FindField("coins");
    for (auto _ : state) {
        benchmark::DoNotOptimize(object.Get());
        auto* at = reinterpret_cast<const std::byte*>(object.Get()) + field.offset;
        benchmark::DoNotOptimize(*reinterpret_cast<const int*>(at));
    }
}
void ReadMember(benchmark::State& state) {
    auto object = New<Counted>();
    for (auto _ : state) {
        benchmark::DoNotOptimize(object.Get());
        benchmark::DoNotOptimize(object->coins);
    }
}

} // namespace

BENCHMARK(MakeObject);
BENCHMARK(MakeSharedPtr);
BENCHMARK(CallDelegate);
BENCHMARK(CallStdFunction);
BENCHMARK(ReadFieldAsValue);
BENCHMARK(ReadFieldAtOffset);
BENCHMARK(ReadMember);
