#include "game/MetaSimulation.h"
#include "game/loot/CompiledContent.h"
#include "game/loot/ProtoLoadingTips.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/ProtoResource.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Sim::Proto {
namespace LootContentTest {

using testing::HasSubstr;

class TipContext final : public Object, public ILoadingTipContext {
public:
    static void Describe(DescriptionOf<TipContext>& type) { type.Implements<ILoadingTipContext>(); }
    Ref<MetaSimulation> Sim() const override { return {}; }
    Ref<IRandomNumberGenerator> Random() const override { return _random; }

private:
    Ref<IRandomNumberGenerator> _random = New<LCGRandomAdapter>(New<LCGRandom>(7));
};

struct Ticket : ProtoResource {
    static void Describe(DescriptionOf<Ticket>& type) {
        ProtoDescription b(type);
        b.Base<ProtoResource>();
        b.Category("test_tickets");
    }
};

struct TestLoot : LootTable<ILoadingTipContext> {
    static void Describe(DescriptionOf<TestLoot>& type) {
        ProtoDescription b(type);
        b.Base<LootTable<ILoadingTipContext>>();
        b.Category("test_loot");
    }
};

CompiledContent Compile(std::string_view json) {
    return {"LootContentTest",
            {&TypeOf<ProtoResource>(), &TypeOf<Ticket>(), &TypeOf<TestLoot>(), &TypeOf<ProtoLoadingTips>()},
            json};
}

TEST(LootContentTest, RolledEntriesHaveTypesAmountsAndWeights) {
    const CompiledContent content = Compile(R"j({
        "resources": {"gold": {"soft_limit": 9, "hard_limit": 9}},
        "test_loot": {"all": {"roll_strategy": "Weighted", "num_rolls": 6, "unique": true, "table_entries": [
            {"loot_type": "resource", "resource": "resources.gold", "min_amount": 5, "max_amount": "5 + 2", "weight": 3,
             "hide": true, "celebration_template": "rain"},
            {"loot_type": "PlayerExperience", "max_amount": 4},
            {"loot_type": "BattlePassEmptyMilestone"}]}}
    })j");
    ASSERT_TRUE(content.root) << content.errors;
    const auto context = New<TipContext>();
    std::string rolled;
    for (const auto& entry :
         content.Find<TestLoot>("test_loot.all")->Roll(New<RandomTables::DefaultRollStrategyFactory>(), context))
        rolled +=
            Format("{0} {1} {2}-{3} {4}{5}{6}|", entry->LootType, entry->LootKey ? entry->LootKey->ProtoPath() : "",
                   entry->MinAmount ? entry->MinAmount->Evaluate(context) : 1,
                   entry->MaxAmount ? entry->MaxAmount->Evaluate(context) : 1, entry->Weight, entry->Hide,
                   entry->CelebrationTemplateId);
    EXPECT_EQ(rolled, "Resource resources.gold 5-7 3Truerain|BattlePassEmptyMilestone  1-1 0False|"
                      "PlayerExperience  1-4 0False|");
}

TEST(LootContentTest, ReportsInvalidLootEntries) {
    const struct {
        const char *entry, *error;
    } cCases[] = {
        {R"({"loot_type": "Gear"})", "Value for 'loot_type' must be defined and a known type"},
        {R"({})", "Value for 'loot_type' must be defined and a known type"},
        {R"({"loot_type": "Resource"})", "Value for 'resource' must be defined"},
        {R"({"loot_type": "Powerup"})", "Value for 'powerup' must be defined"},
        {R"({"loot_type": "Resource", "resource": "resources.none"})", "Missing proto reference: resources.none"},
        {R"({"loot_type": "Resource", "resource": "test_tickets.gold"})",
         "Found a Brackwen.Sim.Proto.LootContentTest.Ticket when a ProtoResource was expected. Name: "
         "test_tickets.gold"},
        {R"({"loot_type": "GlobalPowerup", "time": "1h"})", "Value for 'proto' must be defined"},
        {R"({"loot_type": "GlobalPowerup"})", "Value for 'time' must be > 0."},
        {R"({"loot_type": "PortraitItem"})", "Value for 'proto' must be defined"},
        {R"({"ref": "@p{test_loot.a}"})", "Each roll of the table leads back to it."},
        {R"({"loot_type": "BattlePassEmptyMilestone", "min_amount": 1})", "table_entries[0].min_amount"},
        {R"({"loot_type": "PlayerExperience", "min_amount": -5})", "Value for 'min_amount' must be >= 0."},
        {R"({"loot_type": "PlayerExperience", "min_amount": 5, "max_amount": 4})",
         "Value for 'min_amount' must be <= 'max_amount'."},
    };
    for (const auto& [entry, error] : cCases) {
        const std::string tables =
            R"({"a": {"roll_strategy": "SelectAll", "table_entries": [)" + std::string(entry) + "]}}";
        EXPECT_THAT(Compile(R"({"test_tickets": {"gold": {}}, "test_loot": )" + tables + "}").errors, HasSubstr(error));
    }
}

TEST(LootContentTest, LoadingTipsWithUnmetConditionsAreLeftOut) {
    const CompiledContent content = Compile(R"j({"loading_tip_config": {"meta_tips": {
        "roll_strategy": "SelectAll",
        "table_entries": [{"message": "Daub!"}, {"include_if": "Sim != null", "message": "Hello"}, {"message": "Win!"}]}}})j");
    ASSERT_TRUE(content.root) << content.errors;
    std::string tips;
    for (const auto& tip : content.Find<ProtoLoadingTips>("loading_tip_config")->MetaTips->Preview(New<TipContext>()))
        tips += tip->Message;
    EXPECT_EQ(tips, "Daub!Win!");
}

} // namespace LootContentTest
} // namespace Brackwen::Sim::Proto
