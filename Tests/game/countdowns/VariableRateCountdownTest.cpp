#include "game/countdowns/VariableRateCountdown.h"
#include "game/loot/CompiledContent.h"

namespace Brackwen::Sim::Proto::CountdownTest {
namespace {

using testing::ElementsAre;

FixedPointNumber Number(int32_t value) { return FixedPointNumber(value); }
SimTime Second(int32_t value) { return SimTime(DateTime({2021, 3, 4})) + TimeSpan::FromSeconds(value); }

// The context of a construction site. The total work depends on the number of floors.
class SiteContext final : public Object {
public:
    explicit SiteContext(int32_t floors = 1) : Floors(floors) {}
    static void Describe(DescriptionOf<SiteContext>& type) { type.Field("Floors", &SiteContext::Floors); }
    const int32_t Floors;
};
class Site final : public ProtoObject {
public:
    static void Describe(DescriptionOf<Site>& type);

    Ref<ProtoVariableRateCountdown<SiteContext>> Build;
    Ref<ProtoVariableRateCountdown<>> Wait;
    Ref<ProtoWorkRateCurve> Curve;
};
QZ_CONTENT(Site, Category("sites"), QZ_KEY(Build, "build").Validated(), QZ_KEY(Wait, "wait").Validated(),
           QZ_KEY(Curve, "curve").Validated())

// The work rate is the sum of the workers' inputs. With three or more workers, it is multiplied by 1.5.
constexpr std::string_view cSites = R"j({"sites": {"tower": {
    "build": {"total_work": "10 * Floors", "time_unit": "1s", "1": "WorkInput", "3": "WorkInput * 1.5"},
    "wait": "2h", "curve": {"flat_rate": 3, "max_number_of_inputs": 4}}}})j";

struct CountdownTest : testing::Test {
    const CompiledContent content{"CountdownTest", {&TypeOf<Site>()}, cSites};
    const Ref<Site> tower = content.Find<Site>("sites.tower");
};

TEST_F(CountdownTest, RatesDependOnTheNumberOfInputs) {
    std::vector<FixedPointNumber> rates;
    for (const int32_t inputs : {0, 1, 2, 3, 7}) rates.push_back(tower->Build->GetRate(inputs, Number(4)));
    EXPECT_THAT(rates, ElementsAre(Number(0), Number(4), Number(4), Number(6), Number(6)));
    EXPECT_EQ(tower->Build->MinRequiredNumberOfInputs(), 1);
    EXPECT_EQ(tower->Curve->GetRate(0, {}), Number(3));
    EXPECT_EQ(tower->Curve->MaxNumberOfInputs(), 4);
}

TEST_F(CountdownTest, TheEndIsRoundedUpToATimeUnit) {
    const auto context = New<SiteContext>(1);
    const FixedPointNumber three = Number(3);
    VariableRateCountdownDrivenByProto<SiteContext> build(tower->Build, context, Second(0), {&three, 1});
    EXPECT_EQ(build.ProjectedCompletionTime(), Second(4));
    EXPECT_EQ(build.GetWorkRemaining(Second(2)), Number(4));
    EXPECT_FALSE(build.IsDone(Second(3)));
    EXPECT_TRUE(build.IsDone(Second(4)));
    EXPECT_EQ(build.GetWorkRemaining(Second(4)), Number(0));
    EXPECT_EQ(tower->Build->GetDuration(context, {&three, 1}).Ticks(), 33333333);
    EXPECT_EQ(tower->Wait->GetDuration(New<NoCountdownContext>(), 0, {}), SimTimeSpan(TimeSpan::FromHours(2)));
    EXPECT_EQ(tower->Wait->TotalTime(), SimTimeSpan(TimeSpan::FromHours(2)));
    EXPECT_EQ(tower->Wait->MaxNumberOfInputs(), 0);
}

TEST_F(CountdownTest, AddedAndRemovedResourcesChangeTheEnd) {
    VariableRateCountdownDrivenByProto<SiteContext> build(tower->Build, New<SiteContext>(2), Second(0));
    EXPECT_FALSE(build.IsActive());
    EXPECT_EQ(build.GetTimeRemaining(Second(9)), SimTimeSpan::MaxValue);
    build.AddResource(Number(2), Second(10));
    EXPECT_EQ(build.ProjectedCompletionTime(), Second(20));
    const FixedPointNumber more[] = {Number(1), Number(1)};
    build.AddResources(more, Second(15)); // half of the work is done, and the rest proceeds at a rate of 6
    EXPECT_EQ(build.GetTimeRemaining(Second(15)), SimTimeSpan(TimeSpan::FromSeconds(2)));
    build.RemoveResources(more, Second(16));
    EXPECT_EQ(build.GetWorkRemaining(Second(16)), Number(4));
    build.RemoveResource(Number(2) + FixedPointNumber::CreateRaw(16), Second(16));
    EXPECT_EQ(build.WorkInput(), Number(0));
    EXPECT_EQ(build.GetTimeRemaining(Second(99)), SimTimeSpan::MaxValue);
    EXPECT_EQ(build.GetTimeRemaining(Second(99), Number(1)), SimTimeSpan(TimeSpan::FromSeconds(4)));
}

TEST_F(CountdownTest, WorkCanBeSkippedAddedAndSet) {
    VariableRateCountdown work(tower->Curve, TimeSpan::FromSeconds(1), Number(30), Second(0));
    work.SkipWork(TimeSpan::FromSeconds(5), Second(1));
    EXPECT_EQ(work.LastCalculatedWorkRemaining(), Number(12));
    work.AddWork(Number(3), Second(1));
    EXPECT_EQ(work.ProjectedCompletionTime(), Second(6));
    work.AddWork(Number(-99), Second(2));
    EXPECT_TRUE(work.IsDone(Second(2)));
    work.SetWork(Number(3), Second(3));
    EXPECT_EQ(work.ProjectedCompletionTime(), Second(4));

    const VariableRateCountdown timeless(tower->Curve, TimeSpan::Zero, Number(30), Second(3));
    EXPECT_TRUE(timeless.IsDone(Second(3)));
    EXPECT_EQ(timeless.GetWorkRemaining(Second(2)), Number(30));
}

TEST_F(CountdownTest, InvalidContentIsReported) {
    const auto errors = [](std::string_view countdown) {
        return CompiledContent("CountdownTest", {&TypeOf<Site>()},
                               Format(R"({{"sites": {{"tower": {{"wait": {0}}}}}}})", countdown))
            .errors;
    };
    using testing::HasSubstr;
    EXPECT_THAT(errors(R"({"total_time": "2h", "total_work": 5})"),
                HasSubstr("Unable to define a total_time along with total_work or time_units"));
    EXPECT_THAT(errors(R"({"flat_rate": 2})"), HasSubstr("Key flat_rate is invalid"));
    EXPECT_THAT(errors(R"({"total_work": 0})"), HasSubstr("Requires a positive, non-zero amount of work to perform"));
    EXPECT_THAT(errors(R"({"max_number_of_resources": "few"})"),
                HasSubstr("Invalid value for max_number_of_resources"));
    EXPECT_THAT(errors("0"), HasSubstr("Requires a positive, non-zero time unit"));
}

} // namespace
} // namespace Brackwen::Sim::Proto::CountdownTest
