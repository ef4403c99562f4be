#include "screens/binding/DataKey.h"

#include "Outcomes.h"

namespace Brackwen::Client {

namespace {

DataKeySegment Name(std::string name) { return {.Name = std::move(name)}; }
DataKeySegment At(int32_t index) { return {.IsInArray = true, .InitialIndex = index}; }
std::string FullText(DataKeyRoot key) { return key.GetFullKey().ToString(); }

} // namespace

TEST(DataKey, IsWrittenAsNamesAndIndexes) {
    EXPECT_EQ((DataKey{"cards", 2, "number"}.ToString()), "cards[2].number");
    EXPECT_EQ((DataKey{"grid", 1, 2}.ToString()), "grid[1][2]");
    EXPECT_EQ(DataKey{0}.ToString(), "[0]");
    EXPECT_EQ(DataKey().ToString(), "");
}

TEST(DataKey, EndsAtTheFirstEmptyName) {
    EXPECT_EQ(FullText(DataKeyRoot({Name("a"), Name(""), Name("b")})), "a");
    EXPECT_EQ(FullText(DataKeyRoot({Name("cards"), At(-3)})), "cards[0]");
    EXPECT_EQ(FullText(DataKeyRoot({Name(""), Name("b")})), "");
    EXPECT_TRUE(DataKeyRoot({At(1), Name("b")}).Empty());
}

TEST(DataKey, RelativeKeysFollowTheirPrefix) {
    DataKeyRoot key({Name("title")});
    const DataKeyRoot fourth({Name("rooms"), At(4)}), fifth({Name("rooms"), At(5)});
    key.SetRelativeKeyPrefix(&fourth);
    EXPECT_EQ(FullText(key), "rooms[4].title");
    EXPECT_EQ(key.IsInArray()->InitialIndex, 4);
    key.SetRelativeKeyPrefix(&fifth);
    EXPECT_EQ(FullText(key), "rooms[5].title");
    EXPECT_EQ(key, DataKeyRoot({Name("rooms"), At(5), Name("title")}));

    EXPECT_TRUE(key.UpdateSegmentIndex(1, 7));
    EXPECT_FALSE(key.UpdateSegmentIndex(0, 7));
    EXPECT_FALSE(key.UpdateSegmentIndex(3, 7));
    EXPECT_EQ(key.GetFullKey().ToString(), "rooms[7].title");
    key.SetRelativeKeyPrefix(nullptr);
    EXPECT_EQ(FullText(key), "title");
}

TEST(DataKey, IsParsedFromText) {
    for (const char* text : {"rooms[2].title", "Total", "grid[1][2]", ""})
        EXPECT_EQ(FullText(DataKeyRoot::Parse(text)), text);
    const DataKeyRoot relative = DataKeyRoot::Parse(".Name");
    EXPECT_TRUE(relative.IsRelative);
    EXPECT_EQ(FullText(relative), "Name");
    EXPECT_TRUE(DataKeyRoot::Parse(".[3]").Segments[0].IsInArray);
    for (const char* text : {"a..b", "a.", "a[", "a[x]", "a[-1]", "a]", "a[1]b", "a.[1]"})
        EXPECT_THROW(DataKeyRoot::Parse(text), FormatException) << text;
}

} // namespace Brackwen::Client
