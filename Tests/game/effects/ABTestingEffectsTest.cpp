#include "game/effects/ABTestingEffects.h"

#include "content/ContentTestWorld.h"
#include "game/MetaWorld.h"

namespace Brackwen::Sim::MetaTest {

TEST(ABTestingEffects, AddThePlayerToATestGroupAndRemoveThem) {
    const MetaWorld world;
    const auto context = New<ScheduledEventContext>(world.NewPlayer(7));
    context->Sim()->StartSession({}); // creates the player's ABMetaData
    const Ref<DCC::Shared::ABMetaData> data = context->Sim()->AbMetaData();

    const auto activate = New<ActivateABTestingEffect>();
    const auto content = New<TestContent>();
    RecordedErrors errors;
    ProtoParsingServices services(errors, nullptr, *content);
    const JsonValue document = JsonValue::Parse(
        R"({"test_id": "lobby", "ab": [{"groupName": "bright", "weight": 1}, {"groupName": "dark", "weight": 3}]})");
    JsonReading reading(&services);
    activate->InitFromJsonNode(services, JsonNode(document, "effect", &reading));
    EXPECT_TRUE(activate->Execute(*context).HasSucceeded());
    EXPECT_EQ(data->GroupName(), "dark");
    EXPECT_EQ(data->TestId(), "lobby");

    EXPECT_TRUE(New<DeactivateABTestingEffect>()->Execute(*context).HasSucceeded());
    EXPECT_EQ(data->GroupName(), "control");
}

} // namespace Brackwen::Sim::MetaTest
