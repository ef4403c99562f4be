// Tests the server against malicious clients. They can send any command, with any content, any number of times.
#include "content/compiler/ProtoDataRoot.h"
#include "content/compiler/ProtoIDGen.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "expressions/nodes/LiteralExpression.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubs/GuildCommands.h"
#include "game/commands/ProtoSimCommand.h"
#include "game/commands/SimCommand.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/loot/LootCommands.h"
#include "game/loot/PrizeBoxes.h"
#include "game/player/Player.h"
#include "game/quests/StickerCommands.h"
#include "game/resources/ProtoResource.h"
#include "game/resources/ResourceInventory.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/shared/FetchRequest.h"
#include "game/stats/ReportStatCmd.h"
#include "game/stats/StatTracker.h"
#include "game/store/ShopCommands.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/GameChoices.h"
#include "game/zidor/meta/StartGame.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "game/zidor/round/ZidorSimDTO.h"
#include "runtime/time/SystemClock.h"
#include "runtime/types/Types.h"
#include "serialization/SerializationUtil.h"
#include "server/GameClient.h"
#include "server/GameContent.h"
#include "server/ServerHost.h"
#include "simulation/SimInstanceRef.h"
#include "simulation/commands/SyncSimUpdateCmd.h"
#include "simulation/random/LCGRandomAdapter.h"

#include <gmock/gmock.h>

#include <cstring>

namespace Brackwen::Server {
namespace {

using namespace Serialization::SerializationUtil;
namespace Resources = HardCodedProtoIDs::Resources;

struct StrangersTest : testing::Test {
    const SystemClock clock;
    ServerHost server{clock};
    std::string state;

    StrangersTest() {
        // The empty configuration disables debug commands, as on live servers.
        server.Start(JsonObject(), CompiledContent(), std::string(GameClient::cContent));
        state = DataOf(server.CreateNewPlayerSaveData("7", "42", ""));
        state = DataOf(server.StartSession("42", state, "", ""));
    }
    static std::string DataOf(const std::string& answer) { return JsonValue::Parse(answer)["data"].As<std::string>(); }
    MetaSimulation& Sim() const { return *server.Player().Shared.MetaSim->Sim(); }
    int32_t BalanceOf(int32_t resource) const { return Sim().Resources()->At(resource)->Current(); }
    template<class T> Ref<T> Content(const char* path) const {
        return Sim().ProtoResolver()->GetByID<T>(ProtoIDGen::FromPath(path));
    }
};

// Clients may only send SyncSimUpdateCmd, and commands that have rules in the content.
TEST_F(StrangersTest, CantSendCommandsOfTheServer) {
    for (const Type* type : Types::All()) {
        if (!type->IsA(TypeOf<ISimCommand>()) || type->IsAbstract() || type->FindMarkup<CommandContent>() ||
            type->Kind() != TypeKind::Class || type == &TypeOf<SyncSimUpdateCmd>())
            continue;
        const auto command = type->New().As<Ref<Object>>().Cast<ISimCommand>();
        const SimCommandBatch batch{
            clock.UtcNow(), {New<TimeStampedSimCommand>(SimTime(clock.UtcNow()), command, 0, 0)}, "", 1};
        EXPECT_THAT(server.RunSimCommands(state, SerializeToBase64(batch), ""),
                    testing::HasSubstr(R"("error":"Only the server)")) // without diagnostics, which differ each time
            << type->FullName();
    }
}

TEST_F(StrangersTest, CantSendCommandsOfTesters) {
    server.Player().Open(state);
    const Field& requirement = *TypeOf<Proto::ProtoSimCommand>().FindField("_requirements");
    for (const auto& [path, info] : SimCommandHandlers::All())
        if (path.find(".DEBUG_") != std::string::npos)
            EXPECT_TRUE(requirement.Read(*Content<Proto::ProtoSimCommand>(path.c_str())).As<Ref<Object>>())
                << "All players can send " << path << ". Its entry in Data/content must require Env.Config.IsDebugEnv.";
}

TEST_F(StrangersTest, CantCrashTheServerByAMissingCommand) {
    for (const auto& stamped : {New<TimeStampedSimCommand>(), Ref<TimeStampedSimCommand>()})
        EXPECT_THAT(server.RunSimCommands(state, SerializeToBase64(SimCommandBatch{{}, {stamped}, "", 1}), ""),
                    testing::HasSubstr(R"("error":"A command)"));
}

// Objects in a short batch can refer to each other in ways that would block the server, or exhaust its memory.
TEST_F(StrangersTest, CantBlockTheServer) {
    using Literal = Express::LiteralExpression<Value>;
    const auto commandWith = [&](const Value& attribute) {
        const auto command = New<SendUserAttributeCmd>();
        command->Value = attribute;
        return New<TimeStampedSimCommand>(SimTime(clock.UtcNow()), command, 0, 0);
    };
    const auto refusal = [&](const Value& attribute, size_t times = 1) {
        SimCommandBatch batch{clock.UtcNow(), {}, "", 1};
        for (size_t i = 0; i < times; ++i) batch.Commands.push_back(commandWith(attribute));
        return JsonValue::Parse(server.RunSimCommands(state, SerializeToBase64(batch), ""))["error"].ToJson();
    };
    const auto literal = New<Literal>();
    EXPECT_THAT(refusal(Value(literal)), testing::HasSubstr("An attribute has to be"));
    const Field& content = *TypeOf<Literal>().FindField("_value");
    content.Write(Place(*literal), Value(literal));
    EXPECT_THAT(refusal(Value(literal)), testing::HasSubstr("failed to deserialize")); // the literal contains itself
    content.Write(Place(*literal), Value());
    EXPECT_THAT(refusal(std::string(50'000, '!'), 1000), testing::HasSubstr("failed to deserialize"));
    HashSet<int32_t> numbers; // attackers could choose numbers with colliding hashes
    for (int32_t i = 0; i < 2000; ++i) numbers.Add(i);
    EXPECT_THAT(refusal(numbers), testing::HasSubstr("failed to deserialize"));
    const Value honest = Dictionary<std::string, Value>{
        {"id", std::string("ladder")}, {"steps", std::vector<std::string>{"{}", "{}"}}, {"end", int64_t{5}}};
    EXPECT_THAT(refusal(honest, 50), testing::HasSubstr("hashes do not match")); // fails only after deserialization
    const std::vector<std::string> steps(20, std::string(8'000, '!')); // a long but valid list of an offer's steps
    EXPECT_THAT(refusal(steps, 2), testing::HasSubstr("hashes do not match"));
    // A short batch can contain a long command many times, because each repetition only refers to the first occurrence.
    SimCommandBatch same{clock.UtcNow(), {commandWith(std::vector<std::string>{steps[0]})}, "", 1};
    const auto again = commandWith(steps);
    for (int32_t i = 0; i < 100; ++i) same.Commands.push_back(again);
    EXPECT_THAT(server.RunSimCommands(state, SerializeToBase64(same), ""), testing::HasSubstr("failed to deserialize"));

    // Each of these commands changes one of the club's shared documents.
    server.Player().Open(state);
    Sim().Guild()->Descriptor.GroupId = Sim().Guild()->Descriptor.ChatChannel = "theirs";
    Sim().Guild()->AddMember({.MemberId = 42});
    const int32_t hash = Sim().GetStateHash();
    const std::string member = server.Player().Shared.Store->RetrievePersistencyData();
    SimCommandBatch changes{clock.UtcNow(), {}, "", 1};
    for (int32_t i = 0; i < 200; ++i)
        changes.Commands.push_back(
            New<TimeStampedSimCommand>(SimTime(clock.UtcNow()), New<ClubZidorAwardNewBallCmd>(0, false), hash, hash));
    EXPECT_THAT(server.RunSimCommands(member, SerializeToBase64(changes), ""), testing::HasSubstr("too many changes"));

    // A batch with a single command has no such limit, because leaving a club also ends all of the player's sticker
    // requests.
    server.Player().Open(member);
    const auto leave = New<LeaveGuildCmd>();
    const JsonObject wanted = FormatFetchRequestJson(leave->MakeFetchRequests(RefTo(&Sim())));
    JsonObject requests, documents;
    for (int32_t id = 0; id < 200; ++id) requests.Set(std::to_string(id), JsonObject{{"member_id", 42}});
    for (const auto& [key, payload] : wanted["shared_values"].As<JsonObject>())
        documents.Set(key, JsonObject{{"requests", requests}});
    const JsonValue fetched = JsonObject{{"shared_values", documents}}, fetch = JsonObject{{"fetch", wanted}};
    changes.Commands = {New<TimeStampedSimCommand>(SimTime(clock.UtcNow()), leave, 0, 0)};
    const std::string known = DataOf(server.UpdateSessionData(member, fetched.ToJson()));
    const auto left = JsonValue::Parse(server.RunSimCommands(known, SerializeToBase64(changes), fetch.ToJson()));
    EXPECT_GE(left["actions"]["modify_shared_state"].As<JsonArray>().Count(), requests.Count());
}

// Creates random commands, whose fields contain both plausible and invalid values.
class Stranger {
public:
    Stranger(PlayerServices& player, ProtoDataRoot& content) : _player(player), _content(content) {}

    Ref<ISimCommand> Make(const Type& command) {
        const auto made = command.New().As<Ref<Object>>();
        FillAll(command, made.Get());
        return DeserializeFromBase64<Ref<Object>>(SerializeToBase64(made, _player.Messages), _player.Messages, false)
            .Cast<ISimCommand>();
    }

private:
    size_t RandomIndex(size_t count) { return static_cast<size_t>(_random.Range(0, static_cast<int32_t>(count) - 1)); }
    void FillAll(const Type& type, void* object) {
        for (const Type* each = &type; each; each = each->Base())
            for (const Field& field : each->Fields())
                if (field.storage)
                    Fill(*field.storage,
                         const_cast<void*>(field.AddressIn(type.IsHeldByRef() ? Place(*static_cast<Object*>(object))
                                                                              : Place(type, object))));
    }
    void Fill(const Storage& storage, void* at) {
        const Type& type = *storage.type;
        const std::string_view name = type.Name();
        if (storage.optional) return;
        if (storage.ref) {
            if (type.IsAbstract() || type.Kind() != TypeKind::Class) return;
            const auto made = type.New().As<Ref<Object>>();
            FillAll(type, made.Get());
            storage.ref->set(at, made.Get());
        } else if (&type == &TypeOf<std::string>()) {
            *static_cast<std::string*>(at) = _content.ToPath(RandomProtoID(TypeOf<ProtoIdentifiable>()));
        } else if (name == "ProtoRef`1") {
            Write(type, at, "_protoID", Value(RandomProtoID(*type.GenericArguments()[0])));
        } else if (name == "SimInstanceRef`1") {
            std::vector<SimInstanceID> fitting{SimInstanceID()};
            for (const Ref<ISimInstance>& each : _player.Shared.MetaSim->Sim()->SimInstances())
                if (each && each.AsObject()->GetType().IsA(*type.GenericArguments()[0]))
                    fitting.push_back(each->InstanceID());
            Write(type, at, "_instanceID", Value(fitting[RandomIndex(fitting.size())]));
        } else if (storage.elements && storage.resize) {
            const size_t count = RandomIndex(4);
            storage.resize(at, count);
            auto* element = static_cast<std::byte*>(count ? storage.elements->first(at) : nullptr);
            for (size_t i = 0; i < count; ++i)
                Fill(*storage.elements->element, element + i * storage.elements->element->size);
        } else if (type.Kind() == TypeKind::Record) {
            FillAll(type, at);
        } else if (storage.isTrivial && storage.size <= sizeof(int64_t)) {
            static constexpr int64_t cNumbers[] = {0, 1, 2, 4, -1, 1000, INT32_MAX, INT64_MIN};
            const int64_t number =
                &type == &TypeOf<bool>() ? RandomIndex(2) : cNumbers[RandomIndex(std::size(cNumbers))];
            std::memcpy(at, &number, storage.size);
        }
    }
    static void Write(const Type& type, void* at, const char* field, const Value& value) {
        type.FindField(field)->Write(Place(type, at), value);
    }
    int32_t RandomProtoID(const Type& wanted) {
        std::vector<int32_t>& fitting = _protos[&wanted];
        if (fitting.empty()) {
            fitting.push_back(0);
            for (const int32_t id : _content.GetAllProtoIds())
                if (const Type* type = _content.GetTypeByID(id); type && type->IsA(wanted)) fitting.push_back(id);
        }
        return fitting[RandomIndex(fitting.size())];
    }

    PlayerServices& _player;
    ProtoDataRoot& _content;
    LCGRandom _random{20210304};
    Dictionary<const Type*, std::vector<int32_t>> _protos;
};

TEST_F(StrangersTest, CantGetRichWithRandomCommands) {
    static constexpr int32_t cTries = 100, cRepeats = 20, cMaxChips = 20'000, cMaxDiamonds = 200;
    PlayerServices& player = server.Player();
    player.Open(state);
    Sim().Player()->SetLevel(10);
    for (const auto& [id, resource] : *Sim().Resources()) resource->Credit(2);
    const std::string start = player.Shared.Store->RetrievePersistencyData();
    Stranger stranger(player, *server.Versions().Store->LoadedData());
    for (const auto& [path, info] : SimCommandHandlers::All()) {
        if (!path.starts_with("meta_")) continue;
        player.Open(start);
        const int32_t chips = BalanceOf(Resources::Chips), diamonds = BalanceOf(Resources::Diamonds);
        for (int32_t tries = 0; tries < cTries; ++tries) {
            try {
                const Ref<ISimCommand> command = stranger.Make(*info.CommandType);
                const auto handler = player.Shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*command);
                command->ResolveSimInstances(Sim());
                for (int32_t repeats = 0; repeats < cRepeats; ++repeats) {
                    const int32_t before = Sim().GetStateHash();
                    handler->Handle(*command);
                    if (Sim().GetStateHash() == before) break;
                }
            } catch (const Exception&) { // the server would refuse the command
            }
        }
        EXPECT_LE(BalanceOf(Resources::Chips) - chips, cMaxChips) << path;
        EXPECT_LE(BalanceOf(Resources::Diamonds) - diamonds, cMaxDiamonds) << path;
    }
}

// With the seed, players would know the balls and cards in advance, and could restart rounds until one is a win.
TEST_F(StrangersTest, CantLearnTheirRoundsSeedInAdvance) {
    PlayerServices& player = server.Player();
    player.Open(state);
    const auto start = New<StartZidorGameCmd>();
    start->NumCards = 1;
    start->Proto = Content<ProtoZidorRoom>("zidor_rooms.london");
    start->BetLevel = start->Proto->BetLevels[0];
    start->AdventurePoint = Sim().AdventureManager()->GetAdventurePoints(start->Proto)[0];
    const SimCommandBatch batch{
        clock.UtcNow(), {New<TimeStampedSimCommand>(SimTime(clock.UtcNow()), start, 0, 0)}, "", 1};
    const JsonValue answer = JsonValue::Parse(server.RunSimCommands(state, SerializeToBase64(batch), ""));
    const auto& hosted = answer["dependent_action"]["data"]["player_attributes"]["sim_dto"].As<std::string>();
    player.Open(answer["data"].As<std::string>());
    EXPECT_NE(DeserializeFromBase64<Ref<ZidorSimDTO>>(hosted, player.Messages, false)->SimSeed,
              player.Shared.Store->Load<ZidorSimDTO>(ZidorSimDTO::PID)->SimSeed);
}

TEST_F(StrangersTest, CantBloatTheirStoredState) {
    const std::string endless(50'000, '!');
    const JsonObject phone{{"version", endless}, {"platform", endless}, {"language", endless}};
    const std::string session = JsonValue(JsonObject{{"client_params", phone}}).ToJson();
    EXPECT_LT(DataOf(server.StartSession("42", state, session, "")).size(), state.size() + 10'000);
    const std::string batch = SerializeToBase64(SimCommandBatch{clock.UtcNow(), {}, endless, 1});
    EXPECT_LT(DataOf(server.RunSimCommands(state, batch, "")).size(), state.size() + 10'000);
}

// Sends commands that would grant unearned rewards. The player has already received today's gifts, and has asked to
// join a club.
TEST_F(StrangersTest, CantClaimUnearnedRewards) {
    PlayerServices& player = server.Player();
    player.Open(state);
    Sim().Stats()->ReportStat({"daily_consolations", 5});
    Sim().SlotsManager()->StartSlotsGame(Content<ProtoMinigame>("minigames.chips"));
    Sim().Guild()->Descriptor.GroupId = "theirs";
    for (const char* sticker : {"resources.sticker_bus", "resources.sticker_teapot"})
        Sim().Resources()->At(ProtoIDGen::FromPath(sticker))->SetStackCount(2);
    Guild::GuildDescriptor endless, tall;
    endless.Description = std::string(5000, '!');
    tall.PlayFrequency = std::string(500, '\n');
    const auto box = New<AwardPrizeBoxCmd>();
    box->prizeBox = Content<Proto::ProtoPrizeBox>("prize_boxes.week");
    const auto loot = New<DEBUG_GenerateLootCmd>();
    loot->LootDescriptors = {{{.Type = LootType::Resource,
                               .Proto = Content<ProtoResource>("resources.gold"),
                               .Amount = Math::FixedPointNumber(100)}}};
    const struct {
        int32_t chips; // the player's balance before the command
        Ref<ISimCommand> command;
        const char* why;
    } attempts[] = {
        {0, New<IncreaseChipsCmd>(1000), "has already had today's gifts"},
        {0, New<GiveOutOfChipsConsolationCmd>(), "has already had today's gifts"},
        {0, New<IncreaseChipsCmd>(1'000'000), "Not the free amount"},
        {0, New<ReportStatCmd>(StatReportedData{"daily_consolations", -5}), "The game counts gifts by itself"},
        {0, New<PlaySlotsMinigameCmd>(Content<ProtoMinigame>("minigames.chips")), "Failed Cost"},
        {5000, New<StartGameSessionCmd>("a room"), "No round was started"},
        {5000, New<InitializeGuildCmd>(), "waiting to be let into another club"},
        {5000, New<InitializeGuildCmd>(endless), "texts are too long"},
        {5000, New<InitializeGuildCmd>(tall), "texts are too long"},
        {5000, New<ClubZidorAwardNewBallCmd>(10, true), "The player isn't in a club"},
        {5000, New<ClaimStickerCollectionCmd>(Content<Proto::ProtoStickerCollection>("sticker_collections.london_2")),
         "isn't the one to be filled now"},
        {5000, New<PurchaseShopItemCmd>("shop_items.chips_large"), "The item hasn't been paid for"},
        {5000, box, "The player has no closed box"},
        {5000, loot, "Debug commands are for debug environments"},
    };
    const auto previousLogger = QzLogger::DefaultLogger;
    for (const auto& [chips, command, why] : attempts) {
        const auto log = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Error);
        QzLogger::DefaultLogger = log;
        Sim().Resources()->Chips()->SetStackCount(chips);
        const std::string before = player.Shared.Store->RetrievePersistencyData();
        player.Shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*command)->Handle(*command);
        EXPECT_EQ(player.Shared.Store->RetrievePersistencyData(), before) << command.AsObject()->ToString();
        EXPECT_THAT(log->GetFullLogText(10'000), testing::HasSubstr(why));
    }
    QzLogger::DefaultLogger = previousLogger;
}

} // namespace
} // namespace Brackwen::Server
