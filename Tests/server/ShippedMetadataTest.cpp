#include "serialization/ShippedMetadata.h"

#include "serialization/FreshProcess.h"
#include "server/ServerTypes.h"

// The other tests of this program read the game's content by the registration that this one clears.
TEST(ShippedMetadata, KnowsTheServer) {
    Qz::Serialization::AskFreshProcess("ShippedMetadata.DISABLED_KnowsTheServer", {});
}

TEST(ShippedMetadata, DISABLED_KnowsTheServer) {
    Qz::Serialization::AnswerParent([](const std::string&) {
        Brackwen::Server::RegisterServerTypes();
        Qz::Serialization::ExpectRecorded({""});
        return std::string();
    });
}
