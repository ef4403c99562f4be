#include "core/reflection/ReflectionCache.h"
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
        type.Implicit([](const Ref<Plane>&) { return 1.0; }); // differs in the result alone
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

TEST_F(ReflectionCacheTest, AStoreBringsBackEachCacheAndNamesEveryTypeOnce) {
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
    ASSERT_TRUE(loaded.TryLoadCache("planes", planes)); // in any order
    EXPECT_EQ(planes, (std::vector<CacheableType>{{&TypeOf<Plane>()}, {}}));
    Crew crew;
    ASSERT_TRUE(loaded.TryLoadCache("crew", crew));
    EXPECT_EQ(crew, MakeCrew());
    EXPECT_FALSE(loaded.TryLoadCache("others", planes));
    EXPECT_EQ(loaded.ToBinary(), file);

    for (size_t length = 0; length < file.size(); ++length)
        EXPECT_THROW(ReflectionCacheBinaryStore::FromBinary({file.data(), length}), EndOfStreamException) << length;
}

TEST_F(ReflectionCacheTest, WhatTheProgramDoesNotKnowComesBackAsNothing) {
    ByteWriter file;
    for (int32_t number : {2}) file.Write<int32_t>(number);
    file.WriteText("Hangar.Balloon, Hangar, Version=1.0.0.0");
    file.WriteText("Hangar.Plane, Hangar, Version=1.0.0.0");
    for (int32_t number : {0, 0, 1, 0, 1}) file.Write<int32_t>(number); // a field of the plane
    file.WriteText("_wings");
    for (int32_t number : {13}) file.Write<int32_t>(number);
    for (int32_t number : {2}) file.Write<int32_t>(number); // two entries: a known and an unknown type
    file.Write<bool>(false);
    file.Write<int32_t>(1);
    file.Write<bool>(false);
    file.Write<int32_t>(0);
    file.Write<int32_t>(1);
    file.WriteText("planes");
    for (int32_t number : {0, 14}) file.Write<int32_t>(number);
    std::vector<uint8_t> bytes = file.Take();
    bytes[bytes.size() - 4] = 13;

    auto store = ReflectionCacheBinaryStore::FromBinary(bytes);
    std::vector<CacheableType> planes;
    EXPECT_THROW(store.TryLoadCache("planes", planes), EndOfStreamException);
}

TEST_F(ReflectionCacheTest, ACacheGathersItsValuesUnlessAStoreHasThem) {
    int32_t runs = 0;
    ReflectionCache<CacheableType> cache("planes", [&runs] {
        ++runs;
        return std::vector<CacheableType>{{&TypeOf<Plane>()}};
    });
    ReflectionCacheBinaryStore empty, store;
    EXPECT_FALSE(cache.TryLoad(empty));
    EXPECT_EQ(cache.CachedValues()[0].item, &TypeOf<Plane>());
    cache.Save(store);
    EXPECT_FALSE(cache.TryLoad(store)); // it has them already
    cache.Clear();
    EXPECT_TRUE(cache.TryLoad(store));
    EXPECT_EQ(cache.CachedValues().size(), 1u);
    EXPECT_EQ(runs, 1);
    cache.Clear();
    EXPECT_EQ(cache.CachedValues().size(), 1u);
    EXPECT_EQ(runs, 2);
}
