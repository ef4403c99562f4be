// Expressions in the content can read the members of simulation objects and of the values that these objects contain.
#include "core/localization/LocalizedString.h"
#include "core/stats/ClampedValue.h"
#include "core/stats/ModifiedStat.h"
#include "core/stats/PoolStat.h"
#include "core/stats/PrioritizedValue.h"
#include "core/utilities/QzBindable.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "expressions/ExpressionTypes.h"
#include "expressions/grammar/GrammarSyntaxParser.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "simulation/SimFixtures.h"
#include "simulation/SimInstanceRef.h"

#include <gmock/gmock.h>

namespace Qz::DeferredSim {
namespace {

using namespace Core::Math;
using Core::LocalizedString;

constexpr EAccumulatorOp cOps[] = {EAccumulatorOp::Add};

struct Hero : Thing {
    Hero() : Thing("hero") {
        Gained->Accumulate(12);
        Speed->Prioritize(7, 1);
        Price = Energy;
    }
    static void Describe(DescriptionOf<Hero>& type) {
        type.Base<Thing>();
        QZ_EACH(QZ_RECORD_FIELD, Energy, Stack, Gained, Power, Speed, Limit, Price, Title, Position, Cell, Start, Rival)
    }
    using Self = Hero;

    Ref<IPoolStat> Energy = New<IPoolStat>(0, 100, 40, cOps);
    Ref<FClamped> Stack = New<FClamped>(FixedPointNumber(1), FixedPointNumber(8), FixedPointNumber(2.5));
    Ref<IClampedAccumulated> Gained = New<IClampedAccumulated>(0, 10);
    Ref<FModifiedStat> Power = New<FModifiedStat>(FixedPointNumber(0), FixedPointNumber(5), FixedPointNumber(9), cOps);
    Ref<IPrioritizedValue> Speed = New<IPrioritizedValue>();
    Ref<Core::QzBindable<int32_t>> Limit = New<Core::QzBindable<int32_t>>(3);
    Ref<Core::ISpendable> Price;
    Ref<LocalizedString> Title = LocalizedString::CreateFromRaw("Sir");
    Vector3<FixedPointNumber> Position{FixedPointNumber(1), FixedPointNumber(2), FixedPointNumber(2)};
    Vector2<int32_t> Cell{3, -4};
    SimTime Start = SimTime::FromFrame(5);
    SimInstanceRef<Thing> Rival;
};

TEST(ContentView, ExpressionsReadMembersOfObjectsAndValues) {
    constexpr std::pair<const char*, const char*> cCases[] = {
        {"Energy.Max - Energy.Current", "60"},
        {"Energy.Min + Energy", "40"},
        {"Price.GetAmount() <= 40 && !Price.CanSpend(41)", "True"},
        {"Energy.CanSpend(40)", "True"},
        {"Stack.Max - Stack.Current + Stack.Min", "6.5"},
        {"Stack.Current.ToInt() + Stack.Current.FractionalPart", "2.5"},
        {"Gained.UnboundValue - Gained.Current", "2"},
        {"Gained.IsClamped && !Gained.Empty", "True"},
        {"Gained.Values[0]", "12"},
        {"Power.RawValue.Base - Power.Current", "4"},
        {"Power.Max", "5"},
        {"Speed.Empty ? 0 : Speed.Current", "7"},
        {"Limit.Value + 1", "4"},
        {"Title.ToUpper()", "SIR"},
        {"Position.FLen() >= 3 && Position.LenSquared() == 9", "True"},
        {"Position.Cross(Position).x + Position.Dot(Position)", "9"},
        {"Cell.Len() + Cell.RotateLeft.x", "9"},
        {"Sim.Now.Ticks - Start.Ticks", "15"},
        {"Sim.Now.CompareTo(Start)", "1"},
        {"Parent.Children.Count", "1"},
        {"Rival.Instance.name", "rival"},
    };
    Express::RegisterExpressionTypes();
    const auto registry = New<Express::InspectionTableRegistry>();
    const auto compiler = Brackwen::Sim::QzExpressCompiler::CreateExpressCompiler(nullptr, registry, nullptr);

    const Ref<FrameSim> sim = New<FrameSim>();
    const Ref<Hero> hero = New<Hero>();
    sim->Add("team")->AddChild(hero);
    sim->UpdateTo(20);
    hero->Rival = sim->Add("rival");
    for (const auto& [text, result] : cCases) {
        SCOPED_TRACE(text);
        compiler->Diagnostics().ClearErrors();
        const auto expression = compiler->Generate<Hero, Value>(text);
        EXPECT_THAT(compiler->Diagnostics().Errors(), testing::IsEmpty());
        if (!compiler->Diagnostics().HasErrors()) EXPECT_EQ(expression->Evaluate(hero).ToString(), result);
    }
    TakeLog();
}

} // namespace
} // namespace Qz::DeferredSim
