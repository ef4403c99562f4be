// Compares fixed-point arithmetic with the underlying 128-bit integer arithmetic, and the conversion functions of
// TypeUtil with a cast.
#include "core/conversion/TypeUtil.h"
#include "core/numbers/FixedPointNumber.h"

#include <benchmark/benchmark.h>

using namespace Qz;
using Core::Math::FixedPointNumber;
using namespace Core::TypeExtensions;

namespace {

template<class Operation> void Run(benchmark::State& state, Operation operation) {
    int64_t a = 3'456'789'012, b = 1'234'567'891; // about 3.2 and 1.15 as FixedPointNumbers
    for (auto _ : state) {
        benchmark::DoNotOptimize(a);
        benchmark::DoNotOptimize(b);
        benchmark::DoNotOptimize(operation(a, b));
    }
}

void MultiplyFixedPoint(benchmark::State& state) {
    Run(state, [](int64_t a, int64_t b) { return FixedPointNumber::CreateRaw(a) * FixedPointNumber::CreateRaw(b); });
}
void MultiplyInt128(benchmark::State& state) {
    Run(state, [](int64_t a, int64_t b) { return static_cast<int64_t>(WideProduct(a, b) >> 30); });
}
void DivideFixedPoint(benchmark::State& state) {
    Run(state, [](int64_t a, int64_t b) { return FixedPointNumber::CreateRaw(a) / FixedPointNumber::CreateRaw(b); });
}
void DivideInt128(benchmark::State& state) {
    Run(state, [](int64_t a, int64_t b) { return static_cast<int64_t>((static_cast<Int128>(a) << 30) / b); });
}

void ConvertByCast(benchmark::State& state) {
    Run(state, [](int64_t a, int64_t) { return static_cast<double>(a); });
}
void ConvertByFunction(benchmark::State& state) {
    const auto convert = TypeUtil::TryGetConversionFunc<int64_t, double>();
    Run(state, [&](int64_t a, int64_t) { return convert(a); });
}
void ConvertValueByFunction(benchmark::State& state) {
    const auto convert = TypeUtil::TryGetConversionFunc(TypeOf<int64_t>(), TypeOf<double>());
    Run(state, [&](int64_t a, int64_t) { return convert(Value(a)); });
}
void ConvertValueWithLookup(benchmark::State& state) {
    Run(state, [](int64_t a, int64_t) { return TypeUtil::Convert<double>(Value(a)); });
}

} // namespace

BENCHMARK(MultiplyFixedPoint);
BENCHMARK(MultiplyInt128);
BENCHMARK(DivideFixedPoint);
BENCHMARK(DivideInt128);
BENCHMARK(ConvertByCast);
BENCHMARK(ConvertByFunction);
BENCHMARK(ConvertValueByFunction);
BENCHMARK(ConvertValueWithLookup);
