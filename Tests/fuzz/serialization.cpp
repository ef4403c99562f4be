// Reads whatever comes as stored data, in both ways. It may raise; it may do nothing worse.
//
//     cmake --preset fuzz && cmake --build --preset fuzz --target qz_fuzz_serialization
//     build/fuzz/qz_fuzz_serialization -max_total_time=60 -detect_leaks=0 /tmp/found Tests/fuzz/corpus/serialization
//
// Data may say that an object owns itself, which nothing frees: hence without the search for leaks.
#include "serialization/GameGraph.h"
#include "serialization/SerializationUtil.h"

using namespace Game;

static void Read(std::span<const uint8_t> bytes, bool directLoad) {
    SerializationContext context;
    context.directLoad = directLoad;
    try {
        Reader reader(context, {bytes.begin(), bytes.end()});
        while (reader.Remaining() > 0) {
            const Value value = reader.Deserialize<Value>();
            Writer(context).Serialize(value);
        }
        reader.Close();
    } catch (const Exception&) {
    }
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    // What the bytes may name, besides what these consist of.
    static const TypeRecord* const cKnown[] = {
        &TypeRegistry::Get(TypeOf<Player>()),
        &TypeRegistry::Get(TypeOf<std::vector<Value>>()),
        &TypeRegistry::Get(TypeOf<Dictionary<Value, Value>>()),
    };
    static_cast<void>(cKnown);
    Read({data, size}, true);
    Read({data, size}, false);
    return 0;
}
