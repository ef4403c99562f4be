#include "runtime/types/Types.h"
#include "slots/SlotStage.h"
#include "slots/model/LineBets.h"

namespace ZodaDerira2 {

namespace ModelStrategies {

class WinModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<WinModelStrategy>& type);
    void ProcessData() override { Game().Values.Set("Won", Game().Values.Get<int64_t>("Won") + Chips.value_or(0)); }
    Ref<AModelStrategy> TranslateData() override;
    std::optional<int64_t> Chips;
    std::vector<std::vector<int32_t>> Rows;
};
class BriefModelStrategy final : public WinModelStrategy {
public:
    static void Describe(DescriptionOf<BriefModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
};
QZ_REPLY(WinModelStrategy, AModelStrategy, Chips, Rows)
QZ_REPLY(BriefModelStrategy, WinModelStrategy)

Ref<AModelStrategy> WinModelStrategy::TranslateData() {
    const auto doubled = New<WinModelStrategy>();
    doubled->Chips = Chips.value_or(0) * 2;
    return doubled;
}

} // namespace ModelStrategies

namespace Testing {
namespace {

using ModelStrategies::WinModelStrategy;

struct ModelTest : testing::Test {
    ModelTest() {
        Types::Register({&TypeOf<WinModelStrategy>(), &TypeOf<ModelStrategies::BriefModelStrategy>()});
        stage.Play(0.1);
        models.BeginProcessing();
    }
    void Receive(const char* reply) { models.Receive(JsonValue::Parse(reply).As<JsonObject>(), "spin", DateTime()); }
    std::optional<int64_t> ChipsOf(const char* alias) {
        const auto model = models.Get<WinModelStrategy>(alias);
        return model ? model->Chips : std::nullopt;
    }

    SlotStage stage{R"({"Stages": {"Entry": {"States": {"InitState": {}}}}})"};
    ComponentModel& models = stage.Game().Models;
};

TEST_F(ModelTest, ReadsEachReplyIntoItsModels) {
    models.Configure({.ModelStrategies = {"WinModelStrategy", "WinModelStrategy P/W Inner", "BriefModelStrategy B",
                                          "WinModelStrategy P/V Inner", "Unknown"},
                      .Overrides = {"BriefModelStrategy Chips chipsWon"},
                      .Translations = {"Inner WinModelStrategy"}});
    Receive(
        R"({"TqnResponse": {"P": [{"W": [{"Chips": 3, "rows": [[1, 2], 3]}]}],
                            "B": {"chipsWon": 20, "Chips": 1, "chips": 2}}})");
    EXPECT_EQ(ChipsOf("Inner"), 3);
    EXPECT_EQ(ChipsOf("BriefModelStrategy"), 20);
    EXPECT_EQ(models.Get<WinModelStrategy>("Inner")->Rows, (std::vector<std::vector<int32_t>>{{1, 2}, {3}}));
    EXPECT_EQ(models.Get<WinModelStrategy>()->Chips, 6); // TranslateData doubles the 3 of the inner model

    Receive(R"({"P": {"V": {"Chips": 4}}})");
    EXPECT_EQ(ChipsOf("Inner"), 4);
    EXPECT_FALSE(models.Find("BriefModelStrategy"));
    Receive("{}");
    EXPECT_EQ(ChipsOf("Inner"), 4);

    EXPECT_THROW(Receive(R"({"P": {"V": {"Chips": "many"}}})"), Exception);
    EXPECT_EQ(ChipsOf("Inner"), 4);
}

TEST_F(ModelTest, TriggersMatchValuesInReplies) {
    const std::pair<const char*, const char*> cCases[] = {
        {"n 0", ""},         {"n", "n"},       {"n n 5", "n"}, {"n n 3-5", "n"}, {"n n 6-9", ""},
        {"n n any", ""},     {"t t ANY", "t"}, {"t t no", ""}, {"t t yes", "t"}, {"l l isnull", ""},
        {"e e isnull", "e"}, {"e", ""},        {"l/1", "l/1"}, {"l/2", ""},      {"f f true", "f"},
        {"o", ""},           {"d d 0.5", "d"}, {"z", ""},      {"a a/b 7", "a"},
    };
    for (const auto& [line, expected] : cCases) {
        models.Configure({.Triggers = {line}});
        Receive(R"({"n": 5, "t": "yes", "l": [0, 1], "e": [], "f": true, "o": {}, "d": 0.5, "z": null,
                    "a": [{"c": 1}, {"b": 7}]})");
        EXPECT_EQ(models.IsAnyTriggered(), *expected != 0) << line;
        EXPECT_EQ(models.IsTriggered(expected), *expected != 0) << line;
    }
}

TEST_F(ModelTest, ValuesNotifyListenersOfChanges) {
    WritableModel& values = stage.Game().Values;
    std::string changes;
    values.OnChange("Bet", [&](const Value& value) {
        changes += value.ToString() + "<" + std::to_string(values.Get<int32_t>("Bet", -1)) + " ";
    });
    values.Set("Bet", 5);
    values.Set("Bet", 5);
    values.Modify<int32_t>("Bet", 2);
    values.Modify<int32_t>("None", 2);
    EXPECT_EQ(changes, "5<-1 5<5 7<5 ");
    EXPECT_EQ(values.Find("None"), nullptr);
    EXPECT_EQ(values.GetAsLong("Bet"), 7);
    EXPECT_THROW(values.Get<int64_t>("Bet"), InvalidCastException);

    values.Set("Tiers", Dictionary<std::string, int32_t>{{"a", 1}});
    values.ModifyEntry<std::string, int32_t>("Tiers", "b", 2);
    values.ModifyEntry<std::string, int32_t>("Bet", "b", 2); // has no effect on a value of another type
    EXPECT_EQ((values.Get<Dictionary<std::string, int32_t>>("Tiers").At("b")), 2);

    stage.Api.DispatchEvent("WritableModelAddKey", WritableModelEventData{"Lives", 3});
    EXPECT_EQ(values.Get<int32_t>("Lives"), 3);
}

TEST_F(ModelTest, FindsWagersPerLine) {
    const LineBets bets{{1, 100}, {5, 200}, {5, 500}};
    const struct {
        int64_t wager, nearest;
        int32_t index;
    } cCases[] = {{50, 100, 0}, {150, 200, 1}, {200, 200, 1}, {500, 500, 2}, {900, 500, 2}};
    for (const auto& [wager, nearest, index] : cCases) {
        EXPECT_EQ(GetNearestLineBetValue(bets, wager), nearest);
        EXPECT_EQ(GetWagerPerLineIndex(bets, wager), index);
    }
    EXPECT_EQ(GetBetAtIndex(bets, -1), 100);
    EXPECT_EQ(GetBetAtIndex(bets, 3), -1);
    EXPECT_EQ(GetLineBetUnlockedAtLevel(bets, 5), 200);
    EXPECT_FALSE(IsLineBetUnlockedAtLevel(bets, 2));
}

} // namespace
} // namespace Testing
} // namespace ZodaDerira2
