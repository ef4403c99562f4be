#include "serialization/versions/GenericVersions.h"

#include "RecordedVersion.h"
#include "Shop.h"
#include "serialization/FreshProcess.h"
#include "serialization/SerializationException.h"

using namespace Qz;
using namespace Qz::Serialization;
using TypeRegistry::ArrayVersion;
using TypeRegistry::InstanceVersion;
using TypeRegistry::ParameterVersion;

static TypeVersionInfo& AddDefinition(std::string_view fullName, RecordedMembers members) {
    TypeVersionInfo& definition = AddRecordedVersion(fullName, members);
    definition.isGeneric = definition.isGenericDefinition = true;
    definition.definition = &definition;
    definition.parameters = {&ParameterVersion(0)};
    return definition;
}

// A generic box has a generic lid, and the lid refers back to the box.
TEST(GenericVersions, CombineDefinitionsWithTheirArguments) {
    const TypeVersionInfo& parameter = ParameterVersion(0);
    const TypeVersionInfo& list = VersionOf<std::vector<Param<0>>>();
    TypeVersionInfo& coin = AddRecordedVersion("Shop.OldCoin", {});
    TypeVersionInfo* box = nullptr;
    const TypeVersionInfo* boxOfCoins = nullptr;
    TypeRegistry::AddTogether([&] {
        box = &AddDefinition("Shop.Box`1", {});
        TypeVersionInfo& lid = AddDefinition("Shop.Lid`1", {{"box", box}});
        boxOfCoins = &InstanceVersion(*box, {&coin}); // requested before `box` has any members
        for (const auto& [name, type] : RecordedMembers{{"thing", &parameter},
                                                        {"things", &ArrayVersion(list)},
                                                        {"lid", &lid},
                                                        {"count", &VersionOf<int32_t>()},
                                                        {"prices", &VersionOf<Dictionary<std::string, Param<0>>>()}})
            box->members.push_back({.name = name, .depth = 0, .version = type});
        AddDefinition("Shop.Box`1", {{"thing", &parameter}});
    });

    const std::vector<MemberVersionInfo>& members = boxOfCoins->members;
    ASSERT_EQ(members.size(), 5);
    EXPECT_EQ(members[0].version, &coin);
    EXPECT_EQ(members[1].version, &ArrayVersion(InstanceVersion(list, {&coin})));
    EXPECT_EQ(members[1].version->element->element, &coin);
    EXPECT_TRUE(members[1].version->element->isCollection);
    EXPECT_EQ(members[2].version->members[0].version, boxOfCoins);
    EXPECT_EQ(members[3].version, &VersionOf<int32_t>());
    const TypeVersionInfo& pair = *members[4].version->element;
    EXPECT_EQ(pair.VersionName(), "System.Collections.Generic.KeyValuePair`2<System.String, Shop.OldCoin>");
    EXPECT_EQ(pair.members[1].version, &coin);

    EXPECT_EQ(&InstanceVersion(*box, {&coin}), boxOfCoins);
    EXPECT_EQ(&InstanceVersion(*box, {&parameter}), box);
    EXPECT_EQ(boxOfCoins->next, &InstanceVersion(*box->next, {&coin}));
    EXPECT_EQ(boxOfCoins->next->VersionName(), "Shop.Box`1<Shop.OldCoin>:2");
    TypeRegistry::Clear();
}

TEST(GenericVersions, ReuseVersionsOfTypesInTheProgram) {
    const TypeVersionInfo& number = VersionOf<int32_t>();
    const TypeVersionInfo& list = VersionOf<std::vector<int32_t>>();
    EXPECT_EQ(&InstanceVersion(*list.definition, {&number}), &list);
    const TypeVersionInfo& bytes = VersionOf<Array<uint8_t>>();
    EXPECT_EQ(&ArrayVersion(VersionOf<uint8_t>()), &bytes);
    // Serialized data can't use an instance that the program doesn't have, even if the program has all of its parts.
    EXPECT_THROW(InstanceVersion(*list.definition, {&VersionOf<Shop::Person>()}), SerializedVersionNotFoundException);
    EXPECT_THROW(InstanceVersion(*list.definition, {&number, &number}), SerializationException);
}

// Forged data must neither fill the memory with types nor prevent other players' data from being read.
TEST(GenericVersions, LimitForgedTypes) {
    AskFreshProcess("GenericVersions.DISABLED_LimitForgedTypesInAFreshProcess", {});
}

TEST(GenericVersions, DISABLED_LimitForgedTypesInAFreshProcess) {
    AnswerParent([](const std::string&) {
        const TypeVersionInfo* forged = &AddRecordedVersion("Shop.OldCoin", {});
        EXPECT_THROW(for (;;) forged = &ArrayVersion(*forged, true), SerializationException);
        EXPECT_THROW(for (;;) ArrayVersion(AddRecordedVersion("Shop.OldCoin", {}), true), SerializationException);
        EXPECT_NO_THROW(ArrayVersion(AddRecordedVersion("Shop.OldCoin", {})))
            << "half of the limit must be reserved for players' stored data";
        EXPECT_THROW(for (;;) ArrayVersion(AddRecordedVersion("Shop.OldCoin", {})), SerializationException);

        const TypeVersionInfo& people = VersionOf<std::vector<Shop::Person>>();
        const TypeVersionInfo& older = AddRecordedVersion(people.element->fullName, {});
        EXPECT_EQ(InstanceVersion(*people.definition, {&older}).element, &older);
        return std::string();
    });
}

TEST(GenericVersions, AreCreatedAgainAfterAFailure) {
    TypeVersionInfo& coin = AddRecordedVersion("Shop.OldCoin", {});
    TypeVersionInfo& box = AddDefinition("Shop.Box`1", {{"thing", &ParameterVersion(0)}});
    EXPECT_THROW(TypeRegistry::AddTogether([&] {
                     InstanceVersion(box, {&coin});
                     throw Exception("");
                 }),
                 Exception);
    EXPECT_EQ(InstanceVersion(box, {&coin}).members.size(), 1);
    TypeRegistry::Clear();
}
