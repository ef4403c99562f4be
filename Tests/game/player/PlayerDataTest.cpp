// Tests a player's A/B test group and configuration hashes, and the state machine of content patches.
#include "content/patches/ADCCStateMachine.h"
#include "game/player/ABMetaData.h"
#include "game/player/PlayerConfigHashes.h"
#include "serialization/SerializationUtil.h"

#include <gmock/gmock.h>

namespace DCC::Shared {
namespace {

using testing::ElementsAre;

TEST(ABMetaData, SpreadsPlayersOverTheGroups) {
    std::vector<Ref<ABGroupProto>> groups;
    for (const char* name : {"a", "b"}) {
        groups.push_back(New<ABGroupProto>());
        groups.back()->GroupName = name;
        groups.back()->Weight = 50;
    }
    const auto data = New<ABMetaData>();
    struct {
        int64_t playerID;
        const char* group;
        int64_t value;
    } cases[] = {{149, "a", 49}, {150, "b", 50}, {-149, "a", -49}};
    for (const auto& each : cases) {
        data->Assign("test", groups, each.playerID);
        EXPECT_EQ(data->GroupName(), each.group);
        EXPECT_EQ(data->AbValue(), each.value);
    }
    data->Assign("test", {}, 150);
    EXPECT_EQ(data->GroupName(), "control");
    EXPECT_EQ(data->AbValue(), 0);
    EXPECT_EQ(data->TestId(), "");
}

TEST(PlayerConfigHashes, IgnoreEmptyAndDuplicateHashes) {
    const auto hashes = New<PlayerConfigHashes>();
    hashes->SetData("b,,a,b,");
    EXPECT_EQ(hashes->ToString(), "PlayerConfigHashes[b,a]");
    const auto read = Serialization::SerializationUtil::DeserializeFromBase64<Ref<PlayerConfigHashes>>(
        Serialization::SerializationUtil::SerializeToBase64(hashes), true);
    EXPECT_THAT(read->GetData(), ElementsAre("b", "a"));
}

enum class Step : int32_t { First, Second, Third };
struct Steps : ADCCStateMachine<Step> {
    using ADCCStateMachine::ADCCStateMachine;
    bool CanTransitTo(Step newState) const override { return OnlyFromPrevStateOf(newState); }
};

TEST(ADCCStateMachine, ChecksTransitionsOnlyOnRequest) {
    Steps checked(Step::First, true), free;
    EXPECT_FALSE(checked.TransitTo(Step::Third));
    EXPECT_FALSE(checked.TransitTo(Step::First));
    EXPECT_TRUE(checked.TransitTo(Step::Second));
    EXPECT_TRUE(checked.Is(Step::Second));
    EXPECT_TRUE(free.TransitTo(Step::Third));
}

} // namespace
} // namespace DCC::Shared
