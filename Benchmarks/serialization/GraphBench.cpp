// Measures serializing and deserializing a graph of 100,000 records, compared with cereal's binary archive.
//
// The counter `bytes` is the size of the serialized data, and `memory` is the size of the deserialized graph.
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"

#include <benchmark/benchmark.h>
#include <cereal/archives/binary.hpp>
#include <cereal/types/memory.hpp>
#include <cereal/types/string.hpp>
#include <cereal/types/vector.hpp>

#include <mimalloc.h>
#include <sstream>

using namespace Qz;
using namespace Qz::Serialization;

namespace Bench {

constexpr int32_t cCount = 100000;

// Each record has a weak reference to the previous record.
class Record : public Object {
public:
    static void Describe(DescriptionOf<Record>& type) {
        type.Mark(SerializedType());
        type.Constructor<>();
        type.Field("id", &Record::id).Mark(SerializedField());
        type.Field("score", &Record::score).Mark(SerializedField());
        type.Field("rate", &Record::rate).Mark(SerializedField());
        type.Field("isActive", &Record::isActive).Mark(SerializedField());
        type.Field("isHidden", &Record::isHidden).Mark(SerializedField());
        type.Field("name", &Record::name).Mark(SerializedField());
        type.Field("levels", &Record::levels).Mark(SerializedField());
        type.Field("before", &Record::before).Mark(SerializedField());
    }

    int32_t id = 0;
    int64_t score = 0;
    double rate = 0;
    bool isActive = false;
    bool isHidden = false;
    std::string name;
    std::vector<int32_t> levels;
    WeakRef<Record> before;
};

struct PlainRecord {
    template<class Archive> void serialize(Archive& archive) {
        archive(id, score, rate, isActive, isHidden, name, levels, before);
    }

    int32_t id = 0;
    int64_t score = 0;
    double rate = 0;
    bool isActive = false;
    bool isHidden = false;
    std::string name;
    std::vector<int32_t> levels;
    std::weak_ptr<PlainRecord> before;
};

class Graph : public Object {
public:
    static void Describe(DescriptionOf<Graph>& type) {
        type.Mark(SerializedType());
        type.Constructor<>();
        type.Field("records", &Graph::records).Mark(SerializedField());
    }
    std::vector<Ref<Record>> records;
};

template<class List, class Make> void Fill(List& records, const Make& make) {
    for (int32_t i = 0; i < cCount; ++i) {
        auto record = make();
        record->id = i;
        record->score = i * 1000003ll;
        record->rate = i * 0.5;
        record->isActive = i % 2 == 0;
        record->isHidden = i % 3 == 0;
        record->name = "record " + std::to_string(i);
        record->levels = {i, i + 1, i + 2};
        if (i > 0) record->before = records.back();
        records.push_back(std::move(record));
    }
}

const Ref<Graph>& TheGraph() {
    static const Ref<Graph> sGraph = [] {
        Ref<Graph> graph = New<Graph>();
        Fill(graph->records, [] { return New<Record>(); });
        return graph;
    }();
    return sGraph;
}
using PlainGraph = std::vector<std::shared_ptr<PlainRecord>>;
const PlainGraph& ThePlainGraph() {
    static const PlainGraph sGraph = [] {
        PlainGraph graph;
        Fill(graph, [] { return std::make_shared<PlainRecord>(); });
        return graph;
    }();
    return sGraph;
}

size_t Write(const Ref<Graph>& graph, std::vector<uint8_t>* bytes = nullptr) {
    SerializationContext context;
    Writer writer(context);
    writer.Serialize(graph);
    if (bytes) *bytes = writer.ToArray();
    return writer.Bytes().size();
}
std::string Write(const PlainGraph& graph) {
    std::ostringstream stream;
    cereal::BinaryOutputArchive archive(stream);
    archive(graph);
    return std::move(stream).str();
}

void WriteGraph(benchmark::State& state) {
    const Ref<Graph>& graph = TheGraph();
    Write(graph); // warm-up, because the first call also registers the types
    for (auto _ : state) state.counters["bytes"] = static_cast<double>(Write(graph));
}
void WriteGraph_Cereal(benchmark::State& state) {
    const PlainGraph& graph = ThePlainGraph();
    for (auto _ : state) state.counters["bytes"] = static_cast<double>(Write(graph).size());
}

// Returns the number of bytes that this thread has allocated. The C library's statistics don't include mimalloc.
double MemoryInUse() {
    size_t bytes = 0;
    const auto add = [](const mi_heap_t*, const mi_heap_area_t* area, void*, size_t, void* sum) {
        *static_cast<size_t*>(sum) += area->used * area->block_size;
        return true;
    };
    mi_heap_visit_blocks(mi_heap_get_default(), false, add, &bytes);
    return static_cast<double>(bytes);
}

void LoadGraph(benchmark::State& state) {
    std::vector<uint8_t> bytes;
    Write(TheGraph(), &bytes);
    const double before = MemoryInUse();
    for (auto _ : state) {
        SerializationContext context;
        context.directLoad = true;
        Ref<Graph> graph;
        {
            Reader reader(context, bytes);
            graph = reader.Deserialize<Ref<Graph>>();
            reader.Close();
        }
        state.PauseTiming();
        state.counters["memory"] = MemoryInUse() - before;
        graph = {};
        state.ResumeTiming();
    }
}
void LoadGraph_Cereal(benchmark::State& state) {
    const std::string bytes = Write(ThePlainGraph());
    const double before = MemoryInUse();
    for (auto _ : state) {
        PlainGraph graph;
        {
            std::istringstream stream(bytes);
            cereal::BinaryInputArchive archive(stream);
            archive(graph);
        }
        state.PauseTiming();
        state.counters["memory"] = MemoryInUse() - before;
        graph = {};
        state.ResumeTiming();
    }
}

BENCHMARK(WriteGraph)->Unit(benchmark::kMillisecond);
BENCHMARK(WriteGraph_Cereal)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadGraph)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadGraph_Cereal)->Unit(benchmark::kMillisecond);

} // namespace Bench
