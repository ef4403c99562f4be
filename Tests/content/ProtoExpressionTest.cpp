// Tests how expressions access content through references.
#include "content/ProtoDescription.h"
#include "content/ProtoRef.h"
#include "expressions/ExpressionTypes.h"
#include "expressions/grammar/GrammarSyntaxParser.h"
#include "expressions/members/InspectionTableRegistry.h"

#include <gmock/gmock.h>

namespace Qz::DeferredSim {
namespace {

struct Room : ProtoObject {
    int32_t Price = 7;
    static void Describe(DescriptionOf<Room>& type) {
        ProtoDescription b(type);
        type.Field("Price", &Room::Price);
    }
};

struct Ticket : Object {
    ProtoRef<Room> With, Without;
    ProtoRef<ProtoObject> AsAny;
    int32_t Twice(const Ref<Room>& room) const { return 2 * room->Price; }
    static void Describe(DescriptionOf<Ticket>& type) {
        type.Field("With", &Ticket::With);
        type.Field("Without", &Ticket::Without);
        type.Field("AsAny", &Ticket::AsAny);
        type.Method("Twice", &Ticket::Twice);
    }
};

TEST(ProtoExpression, FollowsAndComparesReferences) {
    constexpr std::pair<const char*, const char*> cCases[] = {
        {"With.Proto.Price", "7"},
        {"Without.Proto?.Price + With.Proto?.Price", "7"},
        {"Twice(With.Proto)", "14"},
        {"With.HasValue && !Without.HasValue", "True"},
        {"With == AsAny && With != Without", "True"}, // even references of different types can be equal
        {"With.Proto == AsAny.Proto && Without.Proto == null", "True"},
    };
    Express::RegisterExpressionTypes();
    const auto registry = New<Express::InspectionTableRegistry>();
    const auto compiler = Brackwen::Sim::QzExpressCompiler::CreateExpressCompiler(nullptr, registry, nullptr);
    const auto room = New<Room>();
    room->SetIdentity(5, "rooms.london");
    const auto ticket = New<Ticket>();
    ticket->With = room;
    ticket->AsAny = room;
    for (const auto& [text, result] : cCases) {
        const auto expression = compiler->Generate<Ticket, Value>(text);
        ASSERT_THAT(compiler->Diagnostics().Errors(), testing::IsEmpty()) << text;
        EXPECT_EQ(expression->Evaluate(ticket).ToString(), result) << text;
    }
}

} // namespace
} // namespace Qz::DeferredSim
