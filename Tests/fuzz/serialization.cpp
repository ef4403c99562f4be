// Fuzz target that deserializes arbitrary bytes, with and without `directLoad`. Invalid data may cause exceptions, but
// nothing worse.
//
//     cmake --preset fuzz && cmake --build --preset fuzz --target qz_fuzz_serialization
//     build/fuzz/qz_fuzz_serialization -max_total_time=60 -detect_leaks=0 /tmp/found Tests/fuzz/corpus/serialization
#include "runtime/types/Types.h"
#include "serialization/GameGraph.h"
#include "serialization/SerializationUtil.h"
#include "serialization/metadata/VersionData.h"
#include "serialization/registration/RegisterTypes.h"

using namespace Game;

// Registers the types that the data may contain, and the types of their members. Player, Card and Suit get a second
// version, because the corpus contains a player of each version.
static void RegisterTypes() {
    Types::Register({&TypeOf<Player>(), &TypeOf<Range<int32_t>>(), &TypeOf<std::vector<Value>>(),
                     &TypeOf<Dictionary<Value, Value>>()});
    TypeRegistry::RegisterSerializedTypes(nullptr);
    VersionData recorded = CollectVersions();
    for (auto& [name, records] : recorded) {
        if (name == "Game.Player") records[0].members.back().name = "scores once";
        if (name == "Game.Suit") records[0].enum_->values.back().first = "Clubs";
    }
    const JsonObject document = ToDocument(recorded, VersionDataFormat::Verbose);
    TypeRegistry::RegisterSerializedTypes(&document);
}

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

// Leaks are ignored, because data can create an object that owns itself and is therefore never freed.
extern "C" const char* __asan_default_options() { return "detect_leaks=0"; }

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    RegisterTypes();
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    Read({data, size}, true);
    Read({data, size}, false);
    return 0;
}
