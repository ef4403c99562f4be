#include "serialization/registration/RecoverMetaSimulation.h"

#include "runtime/time/DateTime.h"
#include "runtime/types/Types.h"
#include "serialization/Markup.h"
#include "serialization/binary/Writer.h"
#include "serialization/metadata/VersionData.h"
#include "serialization/registration/RegisterTypes.h"

namespace Town {

using namespace Qz;
using namespace Qz::Serialization;

// Members of base classes are written first: this one is written as the states were that the metadata gets wrong.
struct Granted : Object {
    int32_t total = 0;
    int32_t GetTotal() const { return total; }
    void SetTotal(int32_t value) { total = value; }
    static void Describe(DescriptionOf<Granted>& type) {
        type.Mark(SerializedType());
        type.Property("TotalLPIntervalsGranted", &Granted::GetTotal, &Granted::SetTotal).Mark(SerializedProperty());
    }
};
struct Versioned : Granted {
    int32_t version = 0;
    static void Describe(DescriptionOf<Versioned>& type) {
        type.Base<Granted>().Mark(SerializedType());
        type.Field("_version", &Versioned::version).Mark(SerializedField());
    }
};
struct Dated : Versioned {
    DateTime last;
    DateTime GetLast() const { return last; }
    void SetLast(DateTime value) { last = value; }
    static void Describe(DescriptionOf<Dated>& type) {
        type.Base<Versioned>().Mark(SerializedType());
        type.Property("LastLPIntervalGranted", &Dated::GetLast, &Dated::SetLast).Mark(SerializedProperty());
    }
};
} // namespace Town

namespace Brackwen::Sim::Meta {

struct MetaSimulation : Town::Dated {
    Qz::DateTime sticker;
    static void Describe(Qz::DescriptionOf<MetaSimulation>& type) {
        type.Base<Dated>().Mark(Qz::Serialization::SerializedType());
        type.Constructor<>();
        type.Field("_lastStickerRequestTime", &MetaSimulation::sticker).Mark(Qz::Serialization::SerializedField());
    }
};

} // namespace Brackwen::Sim::Meta

using namespace Qz;
using namespace Qz::Serialization;
using Brackwen::Sim::Meta::MetaSimulation;

TEST(RecoverMetaSimulation, ReadsMembersWhereTheyWereWritten) {
    Types::Register({&TypeOf<MetaSimulation>()});
    TypeRegistry::RegisterSerializedTypes(nullptr);
    VersionData recorded = CollectVersions();
    for (auto& [name, records] : recorded)
        if (name == TypeOf<MetaSimulation>().FullName()) {
            records[0].typeVersion = 7;
            std::swap(records[0].members[0], records[0].members[1]);
            std::swap(records[0].members[2], records[0].members[3]);
        }
    const JsonObject metadata = ToDocument(recorded, VersionDataFormat::Verbose);
    TypeRegistry::RegisterSerializedTypes(&metadata);

    Ref<MetaSimulation> state = New<MetaSimulation>();
    state->total = 5;
    state->version = 6;
    state->last = DateTime(700);
    state->sticker = DateTime(800);
    SerializationContext context;
    Writer writer(context);
    writer.Serialize(state);
    std::vector<uint8_t> bytes(writer.Bytes().begin(), writer.Bytes().end());
    Value recovered;
    Reader current(context, bytes);
    EXPECT_FALSE(TryRecoverMetaSimulation(current, recovered));

    bytes[8] = 7; // the version
    Reader reader(context, bytes);
    ASSERT_TRUE(TryRecoverMetaSimulation(reader, recovered));
    const auto again = recovered.As<Ref<MetaSimulation>>();
    EXPECT_EQ(again->total, 5);
    EXPECT_EQ(again->version, 6);
    EXPECT_EQ(again->last, DateTime(700));
    EXPECT_EQ(again->sticker, DateTime(800));
    TypeRegistry::Clear();
}
