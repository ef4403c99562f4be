// Compares the project's containers with those of the standard library.
#include "core/containers/IdMap.h"
#include "core/scratch/Scratch.h"

#include <benchmark/benchmark.h>

#include <unordered_map>

using namespace Qz::Core::Collections;

namespace {

void Put(std::vector<int64_t>& list, int64_t value) { list.push_back(value); }
template<class List> void Put(List& list, int64_t value) { list.Add(value); }

template<class List> void FillAndSum(benchmark::State& state) {
    for (auto _ : state) {
        List list;
        for (int64_t i = 0; i < state.range(0); ++i) Put(list, i);
        int64_t sum = 0;
        for (int64_t each : list) sum += each;
        benchmark::DoNotOptimize(sum);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(FillAndSum<std::vector<int64_t>>)->Arg(10)->Arg(10000);
BENCHMARK(FillAndSum<DynamicArray<int64_t>>)->Arg(10)->Arg(10000);
BENCHMARK(FillAndSum<ScratchList<int64_t>>)->Arg(10)->Arg(10000);

// The baseline for IdMap: a std::unordered_map with sequential ids.
class CountedMap {
public:
    int32_t Add(int64_t value) {
        _values.emplace(++_lastId, value);
        return _lastId;
    }
    int64_t* TryGetById(int32_t id) {
        auto at = _values.find(id);
        return at == _values.end() ? nullptr : &at->second;
    }
    void Remove(int32_t id) { _values.erase(id); }

private:
    std::unordered_map<int32_t, int64_t> _values;
    int32_t _lastId = 0;
};

template<class Map> void AddAndRemove(benchmark::State& state) {
    std::vector<int32_t> ids(state.range(0));
    for (auto _ : state) {
        Map map;
        for (size_t i = 0; i < ids.size(); ++i) ids[i] = map.Add(i);
        for (int32_t id : ids) map.Remove(id);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(AddAndRemove<CountedMap>)->Arg(10000);
BENCHMARK(AddAndRemove<IdMap<int32_t, int64_t>>)->Arg(10000);

template<class Map> void FindById(benchmark::State& state) {
    Map map;
    std::vector<int32_t> ids;
    for (int64_t i = 0; i < state.range(0); ++i) ids.push_back(map.Add(i));
    for (auto _ : state) {
        int64_t sum = 0;
        for (int32_t id : ids) sum += *map.TryGetById(id);
        benchmark::DoNotOptimize(sum);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(FindById<CountedMap>)->Arg(10000);
BENCHMARK(FindById<IdMap<int32_t, int64_t>>)->Arg(10000);

} // namespace
