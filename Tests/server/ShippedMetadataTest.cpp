#include "serialization/ShippedMetadata.h"

#include "serialization/FreshProcess.h"
#include "serialization/transforms/TypeDataConverter.h"
#include "serialization/tree/ITypeValue.h"
#include "server/ServerTypes.h"

namespace Qz::Serialization {

// Returns the recorded types with versions that this build can't read.
static std::vector<std::string> ListUnreadable() {
    const JsonValue metadata = JsonValue::Parse(ReadTextFile(ShippedMetadataPath()));
    TypeRegistry::RegisterSerializedTypes(&metadata.As<JsonObject>());
    SerializationContext context;
    const auto tree = std::make_shared<ValueTree>(context);
    const auto isReadable = [&](const TypeVersionInfo* version) {
        if (version->isInterface || version->isEnum) return true;
        if (version->isGenericDefinition) { // only instances of generic types have values
            while (version->next) version = version->next;
            return version->isCurrent;
        }
        try {
            return TypeDataConverter::ToCurrent(tree->Make(*version)) != nullptr;
        } catch (const SerializationException&) {
            return false; // the type's replacement has changed since this version was recorded
        }
    };
    std::vector<std::string> unreadable;
    for (const auto& [name, records] : metadata.As<JsonObject>())
        if (!std::ranges::all_of(TypeRegistry::FindOrAdd(name).versions, isReadable)) unreadable.push_back(name);
    return unreadable;
}

} // namespace Qz::Serialization

// Runs in its own process, because it clears the type registry. The other tests need the registered types to read the
// game's content.
TEST(ShippedMetadata, ContainsAllServerTypes) {
    Qz::Serialization::AskFreshProcess("ShippedMetadata.DISABLED_ContainsAllServerTypes", {});
}

TEST(ShippedMetadata, DISABLED_ContainsAllServerTypes) {
    Qz::Serialization::AnswerParent([](const std::string&) {
        Brackwen::Server::RegisterServerTypes();
        Qz::Serialization::ExpectTypesAreRecorded({""});
        // This type was only used by members that have been removed as well.
        EXPECT_THAT(Qz::Serialization::ListUnreadable(), testing::ElementsAre("Brackwen.Sim.Meta.ZidorRoomRound"))
            << "This build must be able to read every version of all recorded types. Otherwise, players whose state "
               "contains such a type lose data, or can't play anymore. Either make the type's record lead to the "
               "newest version of the class that replaced it, or keep at least the class's description in this build "
               "(ShippedMetadata.h).";
        return std::string();
    });
}
