#include "ContentTestWorld.h"
#include "content/ProtoDescription.h"
#include "content/ProtoRefOrder.h"

#include <gmock/gmock.h>

namespace Qz::DeferredSim {
namespace {

using testing::ElementsAre;

struct Stamp : ProtoObject {
    int32_t worth = 0;
    int32_t CompareTo(const Stamp* other) const { return worth - (other ? other->worth : 0); }
    static void Describe(DescriptionOf<Stamp>& type) { ProtoDescription b(type); }
};
struct Coin : ProtoObject {
    static void Describe(DescriptionOf<Coin>& type) { ProtoDescription b(type); }
};

Ref<Stamp> MakeStamp(int32_t id, int32_t worth) {
    const auto stamp = New<Stamp>();
    stamp->SetIdentity(id, "stamps.s");
    stamp->worth = worth;
    return stamp;
}

TEST(ProtoRef, ResolvesToContentOrNull) {
    const ProtoRef<Stamp> none;
    EXPECT_FALSE(none.HasValue());
    EXPECT_FALSE(none.Proto());
    EXPECT_THROW(static_cast<void>(none->worth), NullReferenceException);

    const Ref<Stamp> stamp = MakeStamp(7, 5);
    const ProtoRef<Stamp> ref = stamp, lost = ProtoRef<Stamp>::CreateInvalid(7);
    EXPECT_EQ(ref.Proto(), stamp);
    EXPECT_EQ(ref, lost);
    EXPECT_FALSE(lost);
    EXPECT_EQ(lost.ToString(), "ProtoRef<Stamp> - ID: 7, Proto: ");
    EXPECT_THROW(ref.Cast<Coin>().Proto(), InvalidCastException);
    EXPECT_EQ(stamp->ProtoName(), "s");
}

TEST(ProtoRef, ConvertsFromContentAndBackForExpressions) {
    const Ref<Stamp> stamp = MakeStamp(7, 5);
    const std::span<const Conversion> conversions = TypeOf<ProtoRef<Stamp>>().Conversions();
    const Value ref = conversions[0].Convert(stamp);
    EXPECT_EQ(ref.As<ProtoRef<Stamp>>().Proto(), stamp);
    EXPECT_EQ(conversions[1].Convert(ref), Value(stamp));
    EXPECT_EQ(TypeOf<ProtoRef<Stamp>>().FindProperty("Proto")->Read(Place(const_cast<Value&>(ref))), Value(stamp));
}

TEST(ProtoRef, IsOrderedByTheReferencedContent) {
    const ProtoRef<Stamp> small = MakeStamp(1, 2), large = MakeStamp(2, 5), none;
    const ProtoRefOrder compare;
    EXPECT_LT(compare(small, large), 0);
    EXPECT_GT(compare(small, none), 0);
    EXPECT_LT(compare(none, small), 0);
    EXPECT_EQ(compare(none, none), 0);
}

TEST(IProtoResolver, ReferencesResolveOnceTheContentExists) {
    const auto content = New<TestContent>();
    const ProtoRef<Stamp> early = content->CreateProtoRef<Stamp>(7);
    EXPECT_THROW(content->GetByID<Stamp>(7), ProtoNotFoundException);
    const Ref<Stamp> stamp = MakeStamp(7, 5);
    content->EntryOf(7)->SetProto(stamp);
    EXPECT_EQ(early.Proto(), stamp);
    EXPECT_EQ(content->GetByID<ProtoIdentifiable>(7), stamp);
    // Content of another class counts as missing, but the reference keeps its id.
    const ProtoRef<Coin> coin = content->CreateProtoRef<Coin>(7);
    EXPECT_EQ(coin.ProtoID(), 7);
    EXPECT_FALSE(coin);
}

TEST(ProtoCollection, ComparesAsASet) {
    const auto album = New<ProtoCollection<Stamp>>();
    const Ref<Stamp> a = MakeStamp(1, 1), b = MakeStamp(2, 2), c = MakeStamp(3, 3);
    album->Add(a);
    album->Add(b);
    album->Add(MakeStamp(1, 9)); // ignored, because the album already has a stamp with this id
    EXPECT_THAT(album->Values(), ElementsAre(a, b));
    EXPECT_THROW(album->Add(New<Coin>()), InvalidCastException);
    EXPECT_TRUE(album->SetEquals({b, a, b}));
    EXPECT_TRUE(album->IsProperSubsetOf({a, b, c}));
    EXPECT_FALSE(album->IsProperSubsetOf({a, b}));
    EXPECT_TRUE(album->IsProperSupersetOf({a}));
    EXPECT_FALSE(album->IsSupersetOf({a, nullptr}));
    EXPECT_TRUE(album->Overlaps({c, b}));
    EXPECT_THROW((*album)[3], KeyNotFoundException);
}

} // namespace
} // namespace Qz::DeferredSim
