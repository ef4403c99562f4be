#include "toolkit/reflection/ReflectionCache.h"
#include "core/logging/BufferedChannelLogger.h"
#include "runtime/types/Describe.h"
#include "runtime/types/Types.h"

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::TypeCache;

namespace Hangar {

class Plane : public Object {
public:
    int32_t Seats() const { return 4; }
    void Load(int32_t) {}
    void Load(std::string) {}
    static int32_t Count() { return 1; }
    static void Describe(DescriptionOf<Plane>& type) {
        type.Field("_seats", &Plane::_seats);
        type.Property("Seats", &Plane::Seats);
        type.Method("Load", static_cast<void (Plane::*)(int32_t)>(&Plane::Load));
        type.Method("Load", static_cast<void (Plane::*)(std::string)>(&Plane::Load));
        type.Method("Count", &Plane::Count);
        type.Implicit([](const Ref<Plane>&) { return 1; });
        type.Implicit([](const Ref<Plane>&) { return 1.0; }); // differs only in its return type
    }

private:
    int32_t _seats = 0;
};

struct Crew {
    const Type* plane = nullptr;
    std::vector<CacheableMethodInfo> methods;
    const Property* property = nullptr;
    const Field* field = nullptr;
    bool operator==(const Crew&) const = default;
    void Serialize(ReflectionCacheSerializer& serializer) {
        serializer.Serialize(plane);
        serializer.Serialize(methods);
        serializer.Serialize(property);
        serializer.Serialize(field);
    }
};

Crew MakeCrew() {
    const Type& plane = TypeOf<Plane>();
    Crew crew{&plane, {}, &plane.Properties()[0], &plane.Fields()[0]};
    for (const Method& method : plane.Methods()) crew.methods.push_back({&method});
    for (const Method& conversion : plane.Conversions()) crew.methods.push_back({&conversion});
    return crew;
}

} // namespace Hangar
using namespace Hangar;

class ReflectionCacheTest : public testing::Test {
protected:
    ReflectionCacheTest() { Types::Register({&TypeOf<Plane>()}); }
};

TEST_F(ReflectionCacheTest, StoresRestoreCachesAndNameEachTypeOnce) {
    EXPECT_EQ(ReflectionCacheBinaryStore().ToBinary(), std::vector<uint8_t>(24));

    ReflectionCacheBinaryStore store;
    store.StoreCache("crew", MakeCrew());
    store.StoreCache("planes", std::vector<CacheableType>{{&TypeOf<Plane>()}, {}});
    store.StoreCache("none", std::vector<CacheableType>());
    EXPECT_THROW(store.StoreCache("none", CacheableType()), ArgumentException);
    EXPECT_THROW(store.StoreCache("half", Crew{.plane = &TypeOf<Plane>()}), ArgumentNullException);

    const std::vector<uint8_t> file = store.ToBinary();
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    EXPECT_EQ(text.find("Hangar.Plane"), text.rfind("Hangar.Plane"));

    auto loaded = ReflectionCacheBinaryStore::FromBinary(file);
    std::vector<CacheableType> planes;
    ASSERT_TRUE(loaded.TryLoadCache("planes", planes)); // caches can be loaded in any order
    EXPECT_EQ(planes, (std::vector<CacheableType>{{&TypeOf<Plane>()}, {}}));
    Crew crew;
    ASSERT_TRUE(loaded.TryLoadCache("crew", crew));
    EXPECT_EQ(crew, MakeCrew());
    EXPECT_FALSE(loaded.TryLoadCache("others", planes));
    EXPECT_EQ(loaded.ToBinary(), file);

    for (size_t length = 0; length < file.size(); ++length)
        EXPECT_THROW(ReflectionCacheBinaryStore::FromBinary({file.data(), length}), EndOfStreamException) << length;
}

// Loads a file written by another tool. Its type names include their libraries, and one type no longer exists.
TEST_F(ReflectionCacheTest, UnknownTypesAreLoadedAsNull) {
    ByteWriter file;
    auto put = [&file](std::initializer_list<int32_t> numbers) {
        for (int32_t number : numbers) file.Write<int32_t>(number);
    };
    put({2});
    file.WriteText("Hangar.Balloon, Hangar, Version=1.0.0.0");
    file.WriteText("Hangar.Plane, Hangar, Version=1.0.0.0");
    put({0, 0, 0, 14, 2}); // no members; then the 14 bytes of a list of two types
    for (int32_t type : {1, 0}) {
        file.Write<bool>(false);
        put({type});
    }
    put({1});
    file.WriteText("planes");
    put({0, 14});

    auto store = ReflectionCacheBinaryStore::FromBinary(file.Bytes());
    std::vector<CacheableType> planes;
    ASSERT_TRUE(store.TryLoadCache("planes", planes));
    EXPECT_EQ(planes, (std::vector<CacheableType>{{&TypeOf<Plane>()}, {}}));
    EXPECT_THROW(store.ToBinary(), InvalidOperationException);
}

TEST_F(ReflectionCacheTest, CachesCollectTheirValuesUnlessAStoreHasThem) {
    const auto logger = New<Utils::BufferedChannelLogger>(LoggingLevel::Warning);
    QzLogger::DefaultLogger = logger;
    int32_t runs = 0;
    ReflectionCache<CacheableType> cache("planes", [&runs] {
        ++runs;
        return std::vector<CacheableType>{{&TypeOf<Plane>()}};
    });
    ReflectionCacheBinaryStore empty, store;
    EXPECT_FALSE(cache.TryLoad(empty));
    EXPECT_EQ(cache.CachedValues()[0].item, &TypeOf<Plane>());
    cache.Save(store);
    EXPECT_FALSE(cache.TryLoad(store)); // the cache already has its values
    cache.Clear();
    EXPECT_TRUE(cache.TryLoad(store));
    EXPECT_EQ(cache.CachedValues().size(), 1u);
    EXPECT_EQ(runs, 1);
    cache.Clear();
    EXPECT_EQ(cache.CachedValues().size(), 1u);
    EXPECT_EQ(runs, 2);

    QzLogger::DefaultLogger = nullptr;
    std::vector<std::string> warnings;
    logger->Foreach([&](const auto& entry) { warnings.push_back(entry.Message); });
    EXPECT_THAT(warnings, testing::ElementsAre("Reflection cache 'planes' was populated before being loaded!",
                                               "Reflection cache 'planes' used after being cleared. Repopulating."));
}
