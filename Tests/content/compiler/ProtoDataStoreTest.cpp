#include "content/compiler/ProtoDataStore.h"

#include "content/patches/InvalidDCCVersionException.h"
#include "core/events/Subscriber.h"

#include <gtest/gtest.h>

namespace Brackwen::Sim {
namespace {

TEST(ProtoDataStore, GetByIDReturnsNullBeforeContentIsLoaded) {
    const auto store = New<ProtoDataStore>();
    ProtoRef<ProtoIdentifiable> ref = store->CreateProtoRef<ProtoIdentifiable>(7);
    EXPECT_EQ(ref.ProtoID(), 7);
    EXPECT_FALSE(ref);
    EXPECT_FALSE(store->GetByID<ProtoIdentifiable>(7));
    store->SetLoadedData(New<ProtoDataRoot>());
    EXPECT_THROW(store->GetByID<ProtoIdentifiable>(7), ProtoNotFoundException);
}

TEST(ProtoDataStore_Multi, KeepsVersionsApart) {
    const auto store = New<ProtoDataStore_Multi>();
    const auto plain = New<ProtoDataRoot>(), patched = New<ProtoDataRoot>();
    store->Add("a", "", plain);
    store->Add("a", "p", patched);
    store->Add("a", "", patched); // ignored, because the store already has this version
    EXPECT_EQ(store->Get("a-"), plain);
    EXPECT_EQ(store->Get(ProtoDataStore_Multi::Combine("a", "p")), patched);
    EXPECT_TRUE(store->Has("a", "p"));

    store->SetDefault("a", "");
    EXPECT_EQ(store->LoadedData(), plain);
    store->Use("", "p");
    EXPECT_EQ(store->LoadedData(), patched);
    EXPECT_THROW(store->Use("b", ""), DCC::Shared::InvalidDCCVersionException);
    EXPECT_EQ(store->LoadedData(), patched);
    EXPECT_EQ(store->GetDefault(), plain);
    store->Remove("a", "p");
    EXPECT_FALSE(store->Has("a", "p"));
    store->SetDefault("a", "p");
    EXPECT_FALSE(store->LoadedData());
    EXPECT_EQ(store->GetDefaultCombinedHash(), "a-p");
}

} // namespace
} // namespace Brackwen::Sim
