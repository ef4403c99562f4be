// Tests that the next build can read the data that this build writes.
#include "core/stats/PoolStat.h"
#include "core/stats/PrioritizedValue.h"
#include "runtime/types/Types.h"
#include "serialization/FreshProcess.h"
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"
#include "serialization/metadata/MetadataFiles.h"
#include "serialization/registration/RegisterTypes.h"

namespace Update {

using namespace Qz;
using namespace Qz::Core::Math;
using namespace Qz::Serialization;

struct Purse : Object {
    int32_t coins = 0, gems = 7;
    static void Describe(DescriptionOf<Purse>& type) {
        type.Mark(SerializedType());
        type.Constructor<>();
        type.Field("coins", &Purse::coins).Mark(SerializedField());
        if (IsNextBuild()) type.Field("gems", &Purse::gems).Mark(SerializedField());
    }
};

struct Player : Object {
    std::string name;
    Ref<Purse> purse = New<Purse>();
    static void Describe(DescriptionOf<Player>& type) {
        type.Mark(SerializedType());
        type.Constructor<>();
        type.Field("name", &Player::name).Mark(SerializedField());
        type.Field("purse", &Player::purse).Mark(SerializedField());
    }
};

struct AnyDocument : Object {
    static void Describe(DescriptionOf<AnyDocument>& type) { type.Mark(SerializedType()); }
};
// Members refer to documents through AnyDocument, so no member has a type such as Document<Player>.
template<class T> struct Document : AnyDocument {
    Ref<T> content;
    static void Describe(DescriptionOf<Document>& type) {
        type.template Base<AnyDocument>().Mark(SerializedType());
        type.template Constructor<>();
        type.Field("content", &Document::content).Mark(SerializedField());
    }
};

struct Stats : Object {
    Ref<FPoolStat> energy;
    Ref<IPrioritizedValue> speed;
    static void Describe(DescriptionOf<Stats>& type) {
        type.Mark(SerializedType());
        type.Constructor<>();
        type.Field("energy", &Stats::energy).Mark(SerializedField());
        type.Field("speed", &Stats::speed).Mark(SerializedField());
    }
};

class AfterAnUpdate : public testing::Test {
protected:
    static void SetUpTestSuite() {
        Types::Register({&TypeOf<std::vector<Ref<AnyDocument>>>(), &TypeOf<Document<Player>>(), &TypeOf<Stats>()});
    }
    void TearDown() override { TypeRegistry::Clear(); }

    // Returns two lines: the versions that this build records, and the serialized value.
    template<class T> static std::string Store(const T& value) {
        TypeRegistry::RegisterSerializedTypes(nullptr);
        const std::string versions = JsonValue(JsonValue::Parse(SerializationUtil::CreateMetaData())).ToJson();
        return versions + '\n' + SerializationUtil::SerializeToBase64(value);
    }
    template<class T> static T Load(const std::string& stored) {
        const size_t line = stored.find('\n');
        const JsonValue versions = JsonValue::Parse(stored.substr(0, line));
        TypeRegistry::RegisterSerializedTypes(&versions.As<JsonObject>());
        return SerializationUtil::DeserializeFromBase64<T>(std::string_view(stored).substr(line + 1), false);
    }
};

TEST_F(AfterAnUpdate, InstancesOfGenericTypesWithChangedArgumentsAreRead) {
    const auto document = New<Document<Player>>();
    document->content = New<Player>();
    document->content->name = "Ann";
    document->content->purse->coins = 5;
    const std::vector<Ref<AnyDocument>> documents{document};
    EXPECT_EQ(AskFreshProcess("AfterAnUpdate.DISABLED_ReadsDocuments", Store(documents)), "Ann has 5 coins and 7 gems");
}
TEST_F(AfterAnUpdate, DISABLED_ReadsDocuments) {
    AnswerParent([](const std::string& stored) {
        const auto documents = Load<std::vector<Ref<AnyDocument>>>(stored);
        const Player& player = *documents.at(0).Cast<Document<Player>>()->content;
        return player.name + " has " + std::to_string(player.purse->coins) + " coins and " +
               std::to_string(player.purse->gems) + " gems";
    });
}

TEST_F(AfterAnUpdate, StatsKeepTheirModifiers) {
    const EAccumulatorOp ops[] = {EAccumulatorOp::Add};
    const auto stats = New<Stats>();
    stats->energy = New<FPoolStat>(FixedPointNumber(0), FixedPointNumber(100), FixedPointNumber(40), ops);
    stats->energy->AddToAccumulator(0, FixedPointNumber(20), {}, EAdjustAccumulators::Max, true);
    stats->speed = New<IPrioritizedValue>();
    stats->speed->Prioritize(3, 2);
    EXPECT_EQ(AskFreshProcess("AfterAnUpdate.DISABLED_ReadsStats", Store(stats)), "60 of 120, speed 3");
}
TEST_F(AfterAnUpdate, DISABLED_ReadsStats) {
    AnswerParent([](const std::string& stored) {
        const auto stats = Load<Ref<Stats>>(stored);
        return Value(stats->energy->Current()).ToString() + " of " + Value(stats->energy->Max()).ToString() +
               ", speed " + std::to_string(stats->speed->Current());
    });
}

} // namespace Update
