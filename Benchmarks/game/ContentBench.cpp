// Measures compiling, storing and loading content with 1,000 and 20,000 rooms, compared with only parsing its JSON.
// Each room contains three more content objects: a requirement and two texts.
#include "content/ProtoDescription.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoSources.h"
#include "expressions/ExpressionTypes.h"
#include "game/ProtoRequirement.h"
#include "runtime/types/Types.h"

#include <benchmark/benchmark.h>

namespace Brackwen::Sim::Proto {
namespace ContentBench {

struct Visitor : Object {
    int32_t Level = 1;
    static void Describe(DescriptionOf<Visitor>& type) {
        type.Mark(Serialization::SerializedType());
        type.Field("Level", &Visitor::Level);
    }
};

struct Room : ProtoObject {
    std::string icon;
    int32_t price = 0;
    ProtoRef<Room> next;
    Ref<Express::CompiledExpression<Visitor, int32_t>> seats;
    Ref<ProtoRequirement<Visitor>> entry;
    Ref<InterpolatedLocStringOf<Visitor>> title;

    static void Describe(DescriptionOf<Room>& type) {
        ProtoDescription b(type);
        b.Category("bench_rooms");
        QZ_KEY(icon, "icon");
        QZ_KEY(price, "price");
        QZ_KEY(next, "next").Resolved();
        QZ_KEY(seats, "seats");
        QZ_KEY(entry, "entry").Validated();
        QZ_KEY(title, "title");
    }
};

std::string MakeSource(int64_t count) {
    JsonObject rooms;
    for (int64_t i = 0; i < count; ++i)
        rooms.Set(Format("q{0}", i),
                  JsonObject{{"icon", Format("icons/room_{0}", i)},
                             {"price", i},
                             {"next", Format("bench_rooms.q{0}", (i * 7 + 1) % count)},
                             {"seats", "Level * 2 + 1"},
                             {"entry", JsonObject{{"exp", "Level > 3"}, {"user_error", "^Level {Level}^"}}},
                             {"title", Format("^Room {0}^", i)}});
    return JsonValue(JsonObject{{"bench_rooms", std::move(rooms)}}).ToJson();
}

const ProtoDataCompiler& Compiler() {
    static const ProtoTypeRegistry sTypes = [] {
        Express::RegisterExpressionTypes();
        Types::Register("ContentBench", {&TypeOf<Room>()});
        return ProtoTypeRegistry(Types::In("ContentBench"));
    }();
    static const ProtoDataCompiler sCompiler({}, sTypes);
    return sCompiler;
}

Ref<ProtoDataRoot> Compile(const std::string& source) {
    ProtoRawData raw;
    AddSource("rooms", JsonValue::Parse(source).As<JsonObject>(), Compiler().Types(), raw);
    return Compiler().Compile(raw);
}

void ParseJson(benchmark::State& state) {
    const std::string source = MakeSource(state.range());
    for (auto _ : state) benchmark::DoNotOptimize(JsonValue::Parse(source));
}
void CompileContent(benchmark::State& state) {
    const std::string source = MakeSource(state.range());
    for (auto _ : state) benchmark::DoNotOptimize(Compile(source));
}
void StoreContent(benchmark::State& state) {
    const Ref<ProtoDataRoot> root = Compile(MakeSource(state.range()));
    for (auto _ : state) benchmark::DoNotOptimize(root->SaveToBinary());
}
void LoadContent(benchmark::State& state, LoadType loadType) {
    const std::vector<uint8_t> stored = Compile(MakeSource(state.range()))->SaveToBinary();
    const auto context = New<Express::ContextResolver>();
    for (auto _ : state) benchmark::DoNotOptimize(ProtoDataRoot::LoadFromBinary(stored, context, loadType));
}

} // namespace ContentBench
} // namespace Brackwen::Sim::Proto

using namespace Brackwen::Sim::Proto;
using namespace ContentBench;

#define QZ_SIZES ->Arg(1'000)->Arg(20'000)->Unit(benchmark::kMillisecond)
BENCHMARK(ParseJson) QZ_SIZES;
BENCHMARK(CompileContent) QZ_SIZES;
BENCHMARK(StoreContent) QZ_SIZES;
BENCHMARK_CAPTURE(LoadContent, Direct, LoadType::Direct) QZ_SIZES;
BENCHMARK_CAPTURE(LoadContent, Deferred, LoadType::Deferred) QZ_SIZES;
