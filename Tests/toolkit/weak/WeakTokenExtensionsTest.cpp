#include "toolkit/weak/WeakTokenExtensions.h"

using namespace Qz;
using namespace Qz::Core;

namespace {

struct Guest : Object {};
struct Inn : Object {
    Dictionary<int32_t, std::string> rooms;
    Dictionary<Ref<Guest>, int32_t> bills;
    std::list<Ref<Guest>> queue;
};

TEST(WeakTokenExtensions, InvokingTheTokenRemovesItsEntries) {
    Ref<Inn> inn = New<Inn>();
    const Ref<WeakToken> token = New<WeakToken>();
    const Ref<Guest> ann = New<Guest>(), bob = New<Guest>(), cat = New<Guest>();

    WeakTokenExtensions::Add(inn.Get(), &Inn::rooms, 1, "Ann", token);
    WeakTokenExtensions::Add(inn.Get(), &Inn::rooms, 2, "Bob");
    WeakTokenExtensions::Add(inn.Get(), &Inn::bills, ann, 5, token);
    EXPECT_THROW(WeakTokenExtensions::Add(inn.Get(), &Inn::bills, ann, 6, token), ArgumentException);
    const auto first = WeakTokenExtensions::AddFirst(inn.Get(), &Inn::queue, bob);
    WeakTokenExtensions::AddBefore(inn.Get(), &Inn::queue, first, ann, token);
    WeakTokenExtensions::AddLast(inn.Get(), &Inn::queue, cat, token);
    WeakTokenExtensions::AddLast(inn.Get(), &Inn::queue, New<Guest>(), token);
    EXPECT_EQ(inn->queue, (std::list{ann, bob, cat, inn->queue.back()}));
    inn->queue.pop_back(); // removed before the token is invoked
    inn->queue.remove(cat);

    token->Invoke();
    EXPECT_EQ(inn->rooms, (Dictionary<int32_t, std::string>{{2, "Bob"}}));
    EXPECT_TRUE(inn->bills.IsEmpty());
    EXPECT_EQ(inn->queue, std::list{bob});

    WeakTokenExtensions::Add(inn.Get(), &Inn::rooms, 3, "Cat", token);
    inn = nullptr;
    token->Invoke();
}

} // namespace
