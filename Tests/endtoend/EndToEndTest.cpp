// The promise of the whole system, between two processes: a client plays in memory, frame by frame; a server repeats
// each batch of commands on what it has stored; and they never differ by a single byte.
//
// The server runs optimised, the client with the sanitizers. town/Town.h tells what they play.
#include "BrackwenSim/content/ProtoIDGen.h"
#include "core/random/LCGRandom.h"
#include "endtoend/ServerProcess.h"
#include "endtoend/town/TownClient.h"
#include "runtime/io/Base64.h"
#include "runtime/io/Files.h"
#include "serialization/registration/RegisterTypes.h"

#include <gmock/gmock.h>

#include <filesystem>

namespace EndToEnd {
namespace {

using testing::HasSubstr;
using Spoil = std::function<void(TownClient&)>;

// Makes a player's choices by a seed: what they are doesn't matter, only that each run makes the same ones.
class Player {
public:
    void Do(TownClient& client) {
        for (int32_t frames = _script.Range(0, 40); frames > 0; --frames) client.Frame();
        while (!client.Execute(ChooseCommand(client))) client.Frame();
    }
    LCGRandom& Script() { return _script; }

private:
    Ref<TownCmd> ChooseCommand(TownClient& client) {
        const auto& workers = client.game.store->Load<Town>()->Workers;
        const auto anyWorker = [&] {
            return std::next(workers.begin(), _script.Range(0, workers.Count() - 1))->second;
        };
        const int32_t choice = _script.Range(0, 9);
        if (choice < 3 || workers.Count() < 3)
            return New<HireCmd>(ProtoRef<ProtoTrade>(AnyTrade(*client.game.content)));
        if (choice < 4) return New<DismissCmd>(anyWorker());
        if (choice < 6) return New<SendOutCmd>(anyWorker(), TimeSpan::FromMilliseconds(_script.Range(1, 900)));
        if (choice < 8) return New<DrawPrizeCmd>();
        return New<TreatCmd>(_script.Range(1, 50));
    }
    Ref<ProtoTrade> AnyTrade(ProtoDataRoot& content) {
        const auto trades = content.GetByID<ProtoCollection<ProtoTrade>>(ProtoIDGen::Of("trades"))->Values();
        return trades[static_cast<size_t>(_script.Range(0, static_cast<int32_t>(trades.size()) - 1))];
    }

    LCGRandom _script{7};
};

// Plays 500 commands in batches of 1 to 20. Gives the first difference between client and server, or nothing.
std::string Play(const Spoil& spoil = {}) {
    ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    const std::vector<uint8_t> content = ContentCompiler().Compile()->SaveToBinary();
    auto client = std::make_unique<TownClient>(clock, content);
    client->game.SettleNewTown(2021);
    ServerProcess server;
    server.Ask({{"content", EncodeBase64(content)}, {"state", client->game.store->RetrievePersistencyData()}});

    Player player;
    for (int32_t done = 0; done < 500;) {
        for (int32_t left = player.Script().Range(1, 20); left > 0; --left, ++done) {
            if (spoil && done > 100) spoil(*client);
            player.Do(*client);
        }
        const std::string state = server.Ask({{"commands", client->TakeBatch()}});
        if (state != client->game.store->RetrievePersistencyData()) return Format("The states differ after {0}", done);
    }
    return {};
}

TEST(EndToEnd, ClientAndServerComeToTheSameState) { EXPECT_EQ(Play(), ""); }

} // namespace
} // namespace EndToEnd

int main(int argumentCount, char** arguments) {
    EndToEnd::RegisterTypes();
    testing::InitGoogleMock(&argumentCount, arguments);
    return RUN_ALL_TESTS();
}
