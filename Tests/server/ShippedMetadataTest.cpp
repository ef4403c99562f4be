#include "serialization/ShippedMetadata.h"

#include "serialization/FreshProcess.h"
#include "serialization/transforms/TypeDataConverter.h"
#include "serialization/tree/ITypeValue.h"
#include "server/ServerTypes.h"

namespace Qz::Serialization {

// Recorded types of which this build can't read every version.
static std::vector<std::string> ListUnreadable() {
    const JsonValue metadata = JsonValue::Parse(ReadTextFile(ShippedMetadataPath()));
    TypeRegistry::RegisterSerializedTypes(&metadata.As<JsonObject>());
    SerializationContext context;
    const auto tree = std::make_shared<ValueTree>(context);
    const auto isReadable = [&](const TypeVersionInfo* version) {
        if (version->isInterface || version->isEnum) return true;
        if (version->isGenericDefinition) { // only its instances have values
            while (version->next) version = version->next;
            return version->isCurrent;
        }
        try {
            return TypeDataConverter::ToCurrent(tree->Make(*version)) != nullptr;
        } catch (const SerializationException&) {
            return false; // the type that replaced it has changed since
        }
    };
    std::vector<std::string> unreadable;
    for (const auto& [name, records] : metadata.As<JsonObject>())
        if (!std::ranges::all_of(TypeRegistry::FindOrAdd(name).versions, isReadable)) unreadable.push_back(name);
    return unreadable;
}

} // namespace Qz::Serialization

// This test clears the type registration that the other tests of this program need to read the game's content, so it
// runs in its own process.
TEST(ShippedMetadata, KnowsTheServer) {
    Qz::Serialization::AskFreshProcess("ShippedMetadata.DISABLED_KnowsTheServer", {});
}

TEST(ShippedMetadata, DISABLED_KnowsTheServer) {
    Qz::Serialization::AnswerParent([](const std::string&) {
        Brackwen::Server::RegisterServerTypes();
        Qz::Serialization::ExpectRecorded({""});
        // Only members that were removed together with this type used it.
        EXPECT_THAT(Qz::Serialization::ListUnreadable(), testing::ElementsAre("Brackwen.Sim.Meta.ZidorRoomRound"))
            << "Players who have one of these in their state lose it, or can never play again. Either let its record "
               "lead to the newest version of the class that replaced it, or keep the class in this build, if only "
               "with its description (ShippedMetadata.h).";
        return std::string();
    });
}
