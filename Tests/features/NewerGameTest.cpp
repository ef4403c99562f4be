// Tests a game that is newer than the services, so its installed content differs from the server's.
#include "content/compiler/ProtoIDGen.h"
#include "features/clubs/ClubsStage.h"

#include <cstdlib>
#include <filesystem>

namespace Brackwen::Client {
namespace {

using NewerGameTest = ClubsStage;

TEST_F(NewerGameTest, UsesTheContentOfTheServices) {
    game.reset();
    const std::string sources = folder.path + "content", newer = folder.path + "newer";
    std::filesystem::copy(Engine::InProject("Data/content"), sources, std::filesystem::copy_options::recursive);
    Engine::WriteFileWhole(sources + "/newest.json", R"({"toasters": {"newest": {"message": "^News!^"}}})");
    ASSERT_EQ(std::system(("./content " + sources + " " + newer).c_str()), 0);
    game.emplace(GameSettings{
        .data = folder.path + "data", .installed = newer, .player = folder.path + "player", .install = &InstallLogin});
    WaitForLobby();
    ChooseName();
    const auto content = Get<IProtoResolver>();
    EXPECT_TRUE(content->GetOrDefaultByID<ProtoIdentifiable>(ProtoIDGen::FromPath("toasters.quest_complete")));
    EXPECT_FALSE(content->GetOrDefaultByID<ProtoIdentifiable>(ProtoIDGen::FromPath("toasters.newest")));
}

} // namespace
} // namespace Brackwen::Client
