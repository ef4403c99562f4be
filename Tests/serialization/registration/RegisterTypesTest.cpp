#include "serialization/registration/RegisterTypes.h"

#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "runtime/types/Types.h"
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"
#include "serialization/metadata/MetadataFiles.h"
#include "serialization/registration/IRegisteredType.h"
#include "serialization/versions/TypeNames.h"

#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace Town {

using namespace Qz;
using namespace Qz::Serialization;

enum class Trade { None, Baker };
void Describe(DescriptionOf<Trade>&);
QZ_ENUMERATION(Trade, None, Baker)

#define TOWN_CLASS(NAME, ...)                                                                                          \
    struct NAME : Object {                                                                                             \
        static void Describe(DescriptionOf<NAME>& type);                                                               \
        __VA_ARGS__                                                                                                    \
    };
struct ILiving {
    virtual ~ILiving() = default;
};
// Husband and Wife refer to each other, and so do Street and Mayor. House refers to Wife, and Street refers to House.
struct Wife;
struct Mayor;
struct Husband : Object, ILiving {
    static void Describe(DescriptionOf<Husband>& type);
    WeakRef<Wife> wife;
};
TOWN_CLASS(Wife, Ref<Husband> husband;)
TOWN_CLASS(House, Ref<Wife> owner; int32_t rooms = 0;)
TOWN_CLASS(Street, std::vector<Ref<House>> houses; Ref<Mayor> mayor;)
TOWN_CLASS(Mayor, WeakRef<Street> street; Trade trade = Trade::None;)

void Husband::Describe(DescriptionOf<Husband>& type) {
    type.Implements<ILiving>().Mark(SerializedType());
    type.Field("wife", &Husband::wife).Mark(SerializedField());
}
QZ_SERIALIZED_RECORD(Wife, husband)
QZ_SERIALIZED_RECORD(House, owner, rooms)
QZ_SERIALIZED_RECORD(Street, houses, mayor)
QZ_SERIALIZED_RECORD(Mayor, street, trade)

// A generic type that has no member of type Subject.
template<class Subject> struct Note {
    std::string text;
    static void Describe(DescriptionOf<Note>& type) {
        type.Mark(SerializedType());
        type.Field("text", &Note::text).Mark(SerializedField());
    }
};

struct Harbour : Object {
    static void Describe(DescriptionOf<Harbour>& type) {
        type.Mark(SerializedType().TypeID(0xE0000001));
        type.Constructor<>();
    }
};

struct Island : Object { // not listed
    static void Describe(DescriptionOf<Island>& type) { type.Mark(SerializedType()); }
};

struct Crier : Object, IRegisteredType {
    static inline int32_t sCalls = 0;
    static void Describe(DescriptionOf<Crier>& type) {
        type.Implements<IRegisteredType>();
        type.Constructor<>();
    }
    void OnRegistered() override { ++sCalls; }
};

} // namespace Town

using namespace Town;

class Registration : public testing::Test {
protected:
    static void SetUpTestSuite() { Types::Register({&TypeOf<Street>(), &TypeOf<Crier>(), &TypeOf<Note<Param<0>>>()}); }
    void TearDown() override { TypeRegistry::Clear(); }

    // Records the current types as if they were those of an earlier build.
    Registration() {
        TypeRegistry::RegisterSerializedTypes(nullptr);
        recorded = CollectVersions();
    }
    std::vector<VersionRecord>& RecordsOf(std::string_view typeName) {
        for (auto& [name, records] : recorded)
            if (name == typeName) return records;
        throw KeyNotFoundException();
    }
    std::vector<std::string> Register() {
        const JsonObject document = ToDocument(recorded, VersionDataFormat::Verbose);
        TypeRegistry::RegisterSerializedTypes(&document);
        return TypeRegistry::ListNewVersions();
    }

    VersionData recorded;
};

template<class T> static const TypeVersionInfo& Current() { return TypeRegistry::CurrentVersion(TypeOf<T>()); }

TEST_F(Registration, OnlyTypesThatReferToAChangedTypeGetNewVersions) {
    EXPECT_THAT(Register(), testing::IsEmpty());

    auto& members = RecordsOf("Town.House")[0].members; // `rooms` and `owner`, in this order
    members.erase(members.begin());
    EXPECT_THAT(Register(), testing::UnorderedElementsAre("Town.House:2", "Town.Street:2", "Town.Mayor:2"));
    EXPECT_EQ(Current<Husband>().version, 1);
    EXPECT_EQ(Current<Wife>().version, 1);

    const TypeVersionInfo& house = *Current<House>().record->versions.at(0);
    EXPECT_EQ(house.next, &Current<House>());
    ASSERT_EQ(house.members.size(), 1);
    EXPECT_EQ(house.members[0].version, &Current<Wife>());
    const TypeVersionInfo& street = *Current<Street>().record->versions.at(0);
    EXPECT_EQ(street.members[0].version->element, &house);

    // Once the new versions are recorded, Register() no longer returns them.
    recorded = CollectVersions();
    EXPECT_EQ(RecordsOf("Town.House").size(), 2);
    EXPECT_THAT(Register(), testing::IsEmpty());
    EXPECT_EQ(Current<Street>().version, 2);
    EXPECT_EQ(CollectVersions(), recorded);
}

// No registered type has a member of type Note<Crier>, and Crier itself isn't serializable.
TEST_F(Registration, FindsVersionsOfUnregisteredGenericInstances) {
    RecordsOf("Town.Note`1")[0].members.clear();
    Register();
    EXPECT_EQ(Current<Note<Crier>>().VersionName(), "Town.Note`1<Town.Crier>:2");
    const std::string text = SerializationUtil::SerializeToBase64(Note<Crier>{"hear"});
    for (bool directLoad : {true, false})
        EXPECT_EQ(SerializationUtil::DeserializeFromBase64<Note<Crier>>(text, directLoad).text, "hear");
    EXPECT_THROW(SerializationUtil::SerializeToBase64(New<Crier>()), SerializationException);
}

// A type's id may be set explicitly instead of being computed from its name. The record of such a type must be found
// even if the program no longer has the type, and even if an earlier record refers to it.
TEST_F(Registration, FindsTypesWithExplicitIds) {
    const int32_t harbourId = static_cast<int32_t>(0xE0000001), shipId = 77;
    const std::string text = SerializationUtil::SerializeToBase64(New<Harbour>());
    EXPECT_EQ(TypeNames::IdOf("Town.Harbour"), harbourId);
    EXPECT_TRUE(SerializationUtil::DeserializeFromBase64<Ref<Harbour>>(text, true));

    JsonObject document = ToDocument(recorded, VersionDataFormat::Verbose);
    const auto record = [](const char* name, int32_t typeID, JsonArray members) {
        return JsonArray{
            JsonObject{{"type_name", name}, {"type_id", typeID}, {"type_version", 1}, {"members", std::move(members)}}};
    };
    const JsonObject ship{{"name", "ship"}, {"type", "Field"}, {"type_version", "Town.Ship:1"}};
    document.Set("Town.Dock", record("Town.Dock", TypeNames::IdOf("Town.Dock"), {ship}));
    document.Set("Town.Ship", record("Town.Ship", shipId, {}));
    TypeRegistry::RegisterSerializedTypes(&document);
    EXPECT_EQ(TypeRegistry::Find(shipId)->fullName, "Town.Ship");
}

TEST_F(Registration, ReportsTypesThatAreNotListed) {
    const auto log = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Error);
    const auto before = std::exchange(Core::QzLogger::DefaultLogger, log);
    Current<Mayor>();
    Current<Island>();
    Core::QzLogger::DefaultLogger = before;
    std::vector<std::string> errors;
    log->Foreach([&](const auto& entry) { errors.push_back(entry.Message); });
    EXPECT_THAT(errors, testing::ElementsAre(testing::HasSubstr("Town.Island isn't in")));
}

TEST_F(Registration, OnlyRelevantChangesCreateVersions) {
    using Change = void (*)(VersionRecord&);
    const std::vector<std::string> street = {"Town.Street:2", "Town.Mayor:2"};
    const std::vector<std::string> all = {"Town.Husband:2", "Town.Wife:2", "Town.House:2", "Town.Street:2",
                                          "Town.Mayor:2"};
    const std::tuple<const char*, Change, std::vector<std::string>> cases[] = {
        {"Town.Street", [](VersionRecord& record) { record.members[0].name = "other"; }, street},
        {"Town.Street", [](VersionRecord& record) { record.members[0].declaringTypeDepth = 1; }, street},
        {"Town.Husband", [](VersionRecord& record) { record.interfaceTypeVersions.clear(); }, {}},
        {"Town.Wife", [](VersionRecord& record) { record.interfaceTypeVersions = {TypeReference::Parse("Gone")}; }, {}},
        {"Town.Wife",
         [](VersionRecord& record) { record.interfaceTypeVersions = {TypeReference::Parse("Town.ILiving")}; }, all},
        {"Town.Trade", [](VersionRecord& record) { record.enum_->flags = true; }, {}},
        {"Town.Trade",
         [](VersionRecord& record) { record.enum_->values[1].second = 7; },
         {"Town.Trade:2", "Town.Street:2", "Town.Mayor:2"}},
    };
    const VersionData unchanged = recorded;
    for (const auto& [typeName, change, expected] : cases) {
        recorded = unchanged;
        change(RecordsOf(typeName)[0]);
        EXPECT_THAT(Register(), testing::UnorderedElementsAreArray(expected)) << typeName;
    }
}

TEST_F(Registration, TakesVersionNumbersFromTheVersionDataFile) {
    const int32_t entries[] = {Current<House>().typeID, 5, Current<House>().typeID, 8, Current<Wife>().typeID, 9};
    std::string versionData(reinterpret_cast<const char*>(entries), sizeof entries);
    RecordsOf("Town.House")[0].members.pop_back();
    const std::string metadata = JsonValue(ToDocument(recorded, VersionDataFormat::Indexed)).ToJson();
    TypeRegistry::SetShippedFiles([&](std::string_view name) -> std::optional<std::string> {
        return name == "versionData" ? versionData : metadata;
    });
    TypeRegistry::RegisterSerializedTypes();
    EXPECT_EQ(Current<House>().version, 8);
    EXPECT_EQ(Current<Wife>().version, 1); // Wife hasn't changed

    versionData.pop_back();
    EXPECT_THROW(TypeRegistry::RegisterSerializedTypes(), EndOfStreamException);
    TypeRegistry::SetShippedFiles([](std::string_view) { return std::optional<std::string>(""); });
    EXPECT_THROW(TypeRegistry::RegisterSerializedTypes(), SerializationDataException); // an empty file is invalid
    TypeRegistry::SetShippedFiles({});
    TypeRegistry::RegisterSerializedTypes();
}

TEST_F(Registration, PreventsStoringAfterAFailure) {
    RecordsOf("Town.House").push_back(RecordsOf("Town.House")[0]);
    EXPECT_THROW(Register(), SerializationException);
    EXPECT_THROW(SerializationUtil::SerializeToBase64(New<House>()), SerializationException);

    TypeRegistry::SetShippedFiles([](std::string_view) { return std::optional<std::string>("?"); });
    TypeRegistry::RunOnceInitialization();
    EXPECT_THROW(SerializationUtil::SerializeToBase64(New<House>()), SerializationException);

    TypeRegistry::SetShippedFiles({});
    TypeRegistry::RunOnceInitialization();
    EXPECT_FALSE(SerializationUtil::SerializeToBase64(New<House>()).empty());
}

TEST_F(Registration, WritesAndLoadsMetadataFiles) {
    const std::filesystem::path directory =
        std::filesystem::temp_directory_path() / ("RegistrationTest" + std::to_string(::getpid()));
    std::filesystem::remove_all(directory);
    SerializationUtil::WriteMetaDataToFiles(directory);
    std::ofstream(directory / "Other.json") << "{}";
    const JsonObject metadata = SerializationUtil::LoadMetaDataFromFiles(directory);
    std::filesystem::remove_all(directory);
    EXPECT_EQ(JsonValue(metadata), JsonValue::Parse(SerializationUtil::CreateMetaData()));
}

TEST_F(Registration, CallsOnRegistered) {
    const int32_t before = Crier::sCalls;
    Register();
    EXPECT_EQ(Crier::sCalls, before + 1);
}

TEST_F(Registration, RejectsInvalidRecords) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({})", "no 'type_name' or 'type_id'"},
        {R"({"type_id": 5})", "no 'type_name' or 'type_version' defined in data (type_id = 5)"},
        {R"({"type_id": 5, "type_version": 2})", "no 'type_name' defined in data (type_id = 5, type_version = 2)"},
        {R"({"type_name": "A"})", "no 'type_version' defined in data (type_name = A)"},
        {R"({"type_name": "A", "type_version": 2})", "no 'type_id' defined in data (type_name = A, type_version = 2)"},
        {R"({"type_name": "[]", "type_id": 5, "type_version": 2})",
         "type_id 5 does not match required id -2122073757 (type_name = [], type_version = 2)"},
        {R"({"type_name": "[]", "type_id": -2122073757, "type_version": 2, "members": [{"type_version": "A"}]})",
         "members[0].name cannot be null or empty (type_name = [], type_version = 2)"},
    };
    for (const auto& [record, message] : cases) {
        const JsonObject document{{"A", JsonArray{JsonValue::Parse(record)}}};
        try {
            TypeRegistry::RegisterSerializedTypes(&document);
            ADD_FAILURE() << message;
        } catch (const Exception& failure) {
            EXPECT_EQ(failure.Message(), message);
        }
    }
}
