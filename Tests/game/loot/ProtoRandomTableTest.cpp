#include "game/loot/ProtoRandomTable.h"

#include "game/loot/CompiledContent.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Sim::Proto {
namespace RandomTableTest {

using testing::HasSubstr;

struct Card;
struct Gambler;
using Table = ProtoRandomTable<Gambler, Card>;

struct Gambler : Object {
    explicit Gambler(int64_t seed = 0) : _random(New<LCGRandomAdapter>(New<LCGRandom>(seed))) {}
    static void Describe(DescriptionOf<Gambler>& type);

    Ref<IRandomNumberGenerator> Random() const { return _random; }

    int32_t Level = 1;
    Ref<Table> Favourite;

private:
    Ref<IRandomNumberGenerator> _random;
};

struct Card : ProtoComponent {
    std::string Name;

    static void Describe(DescriptionOf<Card>& type) {
        ProtoDescription b(type);
        QZ_KEY(Name, "name").Required();
    }
};

struct CardTable : Table {
    static void Describe(DescriptionOf<CardTable>& type) {
        ProtoDescription b(type);
        b.Base<Table>();
        b.Category("card_tables");
    }
};

void Gambler::Describe(DescriptionOf<Gambler>& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("Level", &Gambler::Level);
    type.Field("Favourite", &Gambler::Favourite);
    type.Property("Random", &Gambler::Random);
}

constexpr std::string_view cTables = R"j({
    "weighted": {"roll_strategy": "weighted", "num_rolls": 12, "table_entries": [
        {"weight": 3, "name": "a"}, {"name": "b"}, {"weight": 0, "name": "c"}, {"weight": "Level * 2", "name": "d"},
        {"weight": 50, "include_if": "Level > 1", "name": "e"}]},
    "nested": {"roll_strategy": "SelectAll", "num_rolls": 2, "table_entries": [
        {"name": "A"},
        {"preview_proxy": "preview_proxies.box", "roll_strategy": "Weighted", "num_rolls": 3, "unique": true,
         "table_entries": [{"name": "x"}, {"name": "y"}, {"name": "z"}, {"name": "w"}]},
        {"ref": "Favourite"},
        {"include_if": "Level > 1", "name": "B"}]},
    "ranged": {"roll_strategy": "RangedSingleRoll", "range": 100, "preview_proxy": "preview_proxies.box",
               "num_rolls": 8, "table_entries": [
        {"max_range": 50, "name": "p"}, {"min_range": 25, "max_range": 75, "name": "q"},
        {"min_range": 75, "max_range": 25, "name": "r"}]},
    "alias": {"ref": "@p{card_tables.weighted}"},
    "nowhere": {"ref": "Favourite"},
    "empty": {"roll_strategy": "Weighted"},
    "drawn": {"roll_strategy": "Weighted", "unique": "Random.Range(0, 1) > 0", "num_rolls": "Random.Range(4, 9)",
              "table_entries": [
        {"weight": "Random.Range(1, 5)", "name": "a"},
        {"include_if": "Random.Range(0, 1) > 0", "weight": "Random.Range(1, 5)", "name": "b"},
        {"weight": 3, "name": "c"}]},
    "drawn_ranges": {"roll_strategy": "RangedRollPerEntry", "unique": "Random.Range(0, 1) > 0",
                     "num_rolls": "Random.Range(4, 9)", "range": "Random.Range(2, 5)", "table_entries": [
        {"min_range": "Random.Range(0, 1)", "max_range": "Random.Range(1, 3)", "name": "a"},
        {"include_if": "Random.Range(0, 1) > 0", "name": "b"},
        {"max_range": "Random.Range(1, 3)", "name": "c"}]}
})j";

struct ProtoRandomTableTest : testing::Test {
    static CompiledContent Compile(std::string_view tables) {
        return {"RandomTableTest",
                {&TypeOf<CardTable>(), &TypeOf<ProtoPreviewProxy>()},
                R"({"preview_proxies": {"box": {"icon": "box"}}, "card_tables": )" + std::string(tables) + "}"};
    }
    Ref<Table> Find(const char* name) const { return content.Find<CardTable>(std::string("card_tables.") + name); }

    template<class Cards> static std::string Names(const Cards& cards) {
        std::string names;
        for (const Ref<Card>& card : cards) names += card->Name;
        return names;
    }
    std::string Roll(const char* name, std::optional<int32_t> numRolls = {}) {
        const Ref<Table> table = Find(name);
        return Names(numRolls ? table->Roll(factory, gambler, *numRolls) : table->Roll(factory, gambler));
    }
    std::string PreviewWithProxies(const char* name) {
        std::string names;
        for (const auto& each : Find(name)->PreviewWithProxies(gambler))
            names += each.Match([](const Ref<Card>& card) { return card->Name; },
                                [](const Ref<ProtoPreviewProxy>& proxy) { return "<" + proxy->Icon + ">"; });
        return names;
    }

    const Ref<RandomTables::IRollStrategyFactory> factory = New<RandomTables::DefaultRollStrategyFactory>();
    const Ref<Gambler> gambler = New<Gambler>(7);
    const CompiledContent content = Compile(cTables);
};

TEST_F(ProtoRandomTableTest, RollsTheSameFromTheSameSeed) {
    for (const auto& [name, numRolls, cards] :
         std::initializer_list<std::tuple<const char*, std::optional<int32_t>, const char*>>{
             {"weighted", {}, "addadbaadaad"},
             {"nested", {}, "AwxyAxzy"},
             {"ranged", {}, "pqqqqpqppp"},
             {"alias", {}, "daadaaaababa"},
             {"alias", 3, "ada"},
             {"nested", 1, "Awzy"},
             {"nowhere", {}, ""},
             {"empty", 4, ""}})
        EXPECT_EQ(Roll(name, numRolls), cards) << name;
    gambler->Level = 2;
    gambler->Favourite = Find("ranged");
    EXPECT_EQ(Roll("weighted"), "eedeeeeeeeeb");
    EXPECT_EQ(Roll("nested"), "AywxppqpqqqBAwzyqppqppqqqB");
}

// Expressions may draw random numbers themselves, so their evaluation order must never change.
TEST_F(ProtoRandomTableTest, ExpressionsDrawRandomNumbersInAFixedOrder) {
    std::string rolled;
    for (int32_t i = 0; i < 4; ++i) {
        rolled += Roll("drawn") + ' ';
        rolled += Roll("drawn_ranges") + ' ';
    }
    EXPECT_EQ(rolled, "bbbcbacca abababab bca ca ac bbcbbcbbbb ca aaaacacaca ");
}

// Applying a result may draw random numbers before the next result is rolled.
TEST_F(ProtoRandomTableTest, RollsEachResultOnlyWhenItIsRead) {
    const auto rolled = Find("weighted")->Roll(factory, gambler);
    EXPECT_EQ(gambler->Random()->PeekCurrent(), 7);
    const Ref<IRandomNumberGenerator> reference = New<Gambler>(7)->Random();
    for (const Ref<Card>& card : rolled) {
        reference->Long();
        EXPECT_EQ(gambler->Random()->PeekCurrent(), reference->PeekCurrent()) << card->Name;
    }
}

TEST_F(ProtoRandomTableTest, PreviewsDrawNoRandomNumbers) {
    struct {
        const char *name, *all, *preview, *withProxies;
    } cCases[] = {
        {"weighted", "abcde", "abcd", "abcd"}, {"nested", "AxyzwpqrB", "Axyzwpqr", "A<box><box>"},
        {"ranged", "pqr", "pqr", "<box>"},     {"alias", "abcde", "abcd", "abcd"},
        {"nowhere", "pqr", "pqr", "<box>"},    {"empty", "", "", ""},
    };
    gambler->Favourite = Find("ranged");
    for (const auto& [name, all, preview, withProxies] : cCases) {
        EXPECT_EQ(Names(Find(name)->All(gambler)), all) << name;
        EXPECT_EQ(Names(Find(name)->Preview(gambler)), preview) << name;
        EXPECT_EQ(PreviewWithProxies(name), withProxies) << name;
    }
    EXPECT_EQ(gambler->Random()->PeekCurrent(), 7);
}

TEST_F(ProtoRandomTableTest, TablesThatReferToThemselvesThrow) {
    gambler->Favourite = Find("nowhere");
    EXPECT_THROW(Roll("nowhere"), InvalidOperationException);
    gambler->Favourite = Find("nested");
    EXPECT_THROW(Names(Find("nested")->All(gambler)), InvalidOperationException);
}

TEST_F(ProtoRandomTableTest, ReportsInvalidTables) {
    const CompiledContent content = Compile(R"j({
        "both": {"ref": "Favourite", "roll_strategy": "Weighted"}, "neither": {},
        "heavy": {"roll_strategy": "Weighted", "table_entries": [{"name": "a", "weight": 2000000000},
                                                                 {"name": "b", "weight": 2000000000}]},
        "misspelt": {"roll_strategy": "weigthed", "table_entries": [{"name": "a"}]},
        "other": {"roll_strategy": "SelectAll", "table_entries": [{"name": "a", "weight": 3}]},
        "parts": {"roll_strategy": "SelectAll", "preview_proxy": "preview_proxies.none", "table_entries": [
            {}, {"name": "a", "preview_proxy": "preview_proxies.gone"}, {"roll_strategy": "Weighted", "ref": "Favourite"}]}
    })j");
    for (const char* error :
         {"card_tables.both: Table must either define a 'roll_strategy' or a 'ref' expression.",
          "card_tables.neither: Table must either define a 'roll_strategy' or a 'ref' expression.",
          "card_tables.parts: Table must either define a 'roll_strategy' or a 'ref' expression.",
          "card_tables.heavy: The weights add up to more than 2147483647.",
          "card_tables.misspelt.roll_strategy: it isn't one of Undefined, SelectAll, ",
          "card_tables.other.table_entries[0].weight\n", "card_tables.parts: Value for 'name' must be defined.",
          "card_tables.parts: Missing proto reference: preview_proxies.none",
          "card_tables.parts: Missing proto reference: preview_proxies.gone"})
        EXPECT_THAT(content.errors, HasSubstr(error));
}

} // namespace RandomTableTest
} // namespace Brackwen::Sim::Proto
