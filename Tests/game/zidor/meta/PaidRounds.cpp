#include "game/zidor/meta/PaidRounds.h"

#include "game/player/Player.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/shared/SessionData.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Sim::MetaTest {

PaidRounds::PaidRounds(int64_t random) {
    sim->SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(random)));
    client.player->SetSim(sim);
    sim->UpdateTo(client.clock.UtcNow());
    client.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    _serverState = client.store->RetrievePersistencyData();
}

void PaidRounds::OpenAllRooms(int32_t level) {
    sim->Process([&] {
        sim->Player()->SetLevel(level);
        for (const auto& casino : sim->AdventureManager()->GetAdventures().at(0)->AllPoints()) {
            if (!casino->IsOpen()) casino->Unlock();
            casino->SetStars(1);
        }
    });
    _serverState = client.store->RetrievePersistencyData();
}

void PaidRounds::SetChips(int32_t chips) {
    EXPECT_EQ(SendAndCompare(), "");
    sim->Resources()->Chips()->SetStackCount(chips);
    _serverState = client.store->RetrievePersistencyData();
}

void PaidRounds::JoinClub(Guild::MemberRank rank) {
    sim->Process([&] {
        sim->Guild()->Descriptor = {.GroupId = "owls", .ChatChannel = "chat"};
        sim->Guild()->AddMember({.MemberId = sim->Player()->QzID(), .Rank = rank});
    });
    _serverState = client.store->RetrievePersistencyData();
}

void PaidRounds::Do(const Ref<ISimCommand>& command) {
    const SimTime now = client.clock.UtcNow();
    sim->UpdateTo(now);
    const int32_t before = sim->GetStateHash();
    client.Handle(command);
    _batch.Commands.push_back(New<TimeStampedSimCommand>(now, command, before, sim->GetStateHash()));
}

std::string PaidRounds::SendAndCompare() {
    const SimCommandBatch batch = std::exchange(_batch, {});
    const std::string sent = Serialization::SerializationUtil::SerializeToBase64(batch);
    std::string difference = Replay(_serverState, sent, client.content);
    if (difference.empty() && _serverState != client.store->RetrievePersistencyData()) difference = "The states differ";
    return difference;
}

Ref<StartZidorGameCmd> PaidRounds::NewStart(const std::string& room, int32_t cards) const {
    const auto start = New<StartZidorGameCmd>();
    start->Proto = GameContent<Proto::ProtoZidorRoom>("zidor_rooms." + room);
    start->BetLevel = start->Proto->BetLevels[0];
    start->NumCards = cards;
    start->Powerups = GameContent<ProtoMiscellaneous>("misc")->PreselectedPowerups;
    start->AdventurePoint = sim->AdventureManager()->GetAdventurePoints(start->Proto).at(0);
    return start;
}

void PaidRounds::StartAndPay(const Ref<StartZidorGameCmd>& start) {
    Do(start);
    sessionID = "session " + std::to_string(++_sessions);
    Do(New<StartGameSessionCmd>(sessionID));
}

void PaidRounds::Play(int32_t bots, const std::function<bool()>& seesBall,
                      const Ref<ProtoScriptedZidorGame>& scriptedGame) {
    const auto dto = client.store->Load<ZidorSimDTO>(ZidorSimDTO::PID);
    round = world.builder->CreateNew(*dto, scriptedGame);
    const Ref<ZidorRoomSim> room = round->RoomSim();
    room->InitiateCommands = true;
    room->SetSessionID(sessionID);
    world.Do(round, New<Vintrel::Sim::ZidorSim::JoinRoomCmd>());
    room->SeedBots(20210304);
    for (int32_t bot = 1; bot <= bots; ++bot)
        room->CreateBot(SimTime::FromFrame(room->CommandTime().Ticks() + TimeSpan::FromSeconds(bot).ticks));
    world.PlayToTheEnd(round, seesBall);
}

int64_t PaidRounds::Ticket() const { return client.store->Load<ZidorSimDTO>(ZidorSimDTO::PID)->Ticket; }

std::string PaidRounds::ResultOf(const Ref<ZidorSim>& player) const {
    Serialization::SerializationContext context(world.builder->CreateMessageCache());
    return player->GetEndOfGameMessage(context, player.Get());
}

void PaidRounds::Award(const std::vector<std::string>& messages) {
    std::vector<JsonValue> box;
    for (const std::string& message : messages)
        box.push_back(JsonObject{{"msg_id", "m" + std::to_string(box.size())},
                                 {"data", JsonObject{{"session_id", sessionID}, {"base64_payload", message}}}});
    const JsonValue documents = JsonObject{{"all_messages", JsonArray(std::move(box))}};
    SharedKeyRegistry keys;
    MetaSharedKeys::RegisterKeys(keys);
    ASSERT_EQ(SendAndCompare(), "");
    const MetaWorld server(client.content);
    server.store->SetPersistencyData(_serverState, true);
    for (const Ref<LazyPersistencyStore>& store : {server.store, client.store})
        SessionData::UpdateDocuments(*store, keys, documents);
    _serverState = server.store->RetrievePersistencyData();
    Do(New<AwardLootCmd>());
}

} // namespace Brackwen::Sim::MetaTest
