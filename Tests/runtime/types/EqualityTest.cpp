#include "runtime/types/Equality.h"

#include "runtime/objects/Ref.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace Qz {
namespace {

// These hashes must never change, because stored data contains hashes that are derived from them.
TEST(Equality, HashesNumbersByTheirValue) {
    enum class Color : uint8_t { Blue = 200 };
    EXPECT_EQ(HashOf(true), 1);
    EXPECT_EQ(HashOf(int8_t{-3}), -3);
    EXPECT_EQ(HashOf(4000000000u), -294967296);
    EXPECT_EQ(HashOf(int64_t{-1}), 0);
    EXPECT_EQ(HashOf(int64_t{5} << 32 | 3), 6);
    EXPECT_EQ(HashOf(Color::Blue), 200);
    EXPECT_EQ(HashOf(1.0f), 0x3F800000);
    EXPECT_EQ(HashOf(std::optional<int>()), 0);
    EXPECT_EQ(HashOf(std::optional<int>(7)), 7);
}

// Checks that `left` and `right` have the same value and hash, and that `differs` has a different value and hash.
template<class T> void ExpectEqual(const T& left, const T& right, const T& differs) {
    EXPECT_TRUE(AreEqual(left, right));
    EXPECT_EQ(HashOf(left), HashOf(right));
    EXPECT_FALSE(AreEqual(left, differs));
    EXPECT_NE(HashOf(left), HashOf(differs));
}

class Named : public Object {
public:
    explicit Named(int id) : _id(id) {}
    bool Equals(const Object& other) const override { return static_cast<const Named&>(other)._id == _id; }
    int32_t GetHashCode() const override { return _id; }

private:
    int _id;
};

TEST(Equality, ComparesAndHashesByValue) {
    ExpectEqual(0.0, -0.0, 1.0);
    ExpectEqual(std::nan("1"), -std::nan("2"), std::numeric_limits<double>::infinity());
    ExpectEqual<std::string>("eight bytes and some", "eight bytes and some", "eight bytes and more");
    ExpectEqual<std::string>("", "", std::string(1, '\0'));
    ExpectEqual<Ref<Named>>(New<Named>(1), New<Named>(1), New<Named>(2));
    ExpectEqual<Ref<Named>>(nullptr, nullptr, New<Named>(1));
    ExpectEqual<std::pair<Ref<Named>, double>>({New<Named>(1), NAN}, {New<Named>(1), NAN}, {New<Named>(1), 2});
    ExpectEqual(std::tuple(1, 2), std::tuple(1, 2), std::tuple(2, 1));
    ExpectEqual<std::vector<float>>({1, NAN}, {1, NAN}, {1});

    Ref<Named> first = New<Named>(1);
    ExpectEqual<WeakRef<Named>>(first, first, New<Named>(1)); // weak references are compared by identity
    EXPECT_EQ(Hasher()(std::string("Ann")), Hasher()(std::string_view("Ann")));
}

TEST(Equality, DetectsComparableAndHashableTypes) {
    struct Plain {};
    struct Comparable {
        bool operator==(const Comparable&) const = default;
    };
    EXPECT_FALSE(HasEquality<Plain> || HasHash<Plain> || HasHash<Comparable> || HasHash<const char*>);
    EXPECT_FALSE(HasEquality<std::vector<Plain>> || (HasHash<std::pair<int, Comparable>>));
    EXPECT_TRUE(HasEquality<std::optional<Comparable>> && HasHash<std::vector<Ref<Named>>>);
}

} // namespace
} // namespace Qz
