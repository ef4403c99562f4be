#include "game/MetaWorld.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/cards/AutoPlay.h"
#include "game/zidor/cards/CardDealing.h"
#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "serialization/SerializationUtil.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Vintrel::Sim::ZidorSim {
namespace {

using MetaTest::GameContent;
using testing::ElementsAre;
using testing::IsEmpty;

LCGRandomAdapter RandomFrom(int64_t seed) { return LCGRandomAdapter(New<LCGRandom>(seed)); }
ProtoRef<ProtoZidorPattern> Pattern(const std::string& name) {
    return GameContent<ProtoZidorPattern>("zidor_patterns." + name);
}
std::vector<int32_t> IndexesOf(const ZidorCardData::SpaceList& spaces) {
    std::vector<int32_t> indexes;
    for (const Ref<SpaceData>& space : spaces) indexes.push_back(space->Index());
    return indexes;
}

struct ZidorCardsTest : testing::Test {
    const Ref<ProtoZidorRoom> london = GameContent<ProtoZidorRoom>("zidor_rooms.london");
    const Ref<ProtoZidorRoom> kitchen = GameContent<ProtoZidorRoom>("zidor_rooms.kitchen");

    ZidorCards Deal(const ProtoZidorRoom& room, int32_t count, const Ref<ProtoScriptedZidorGame>& script = {}) {
        LCGRandomAdapter random = RandomFrom(199100000000000000);
        return GenerateZidorCards(random, room, count, room.BetLevels[0], script);
    }
    void Daub(ZidorCardData& card, std::initializer_list<int32_t> spaces) {
        for (int32_t space : spaces) card.DaubSpace(space, true);
    }
};

TEST_F(ZidorCardsTest, AreDealtAlikeFromTheSameSeed) {
    const ZidorCards cards = Deal(*london, 2);
    std::vector<int32_t> numbers;
    for (int32_t i = 0; i < 5; ++i) numbers.push_back(cards[0]->GetSpace(i)->Value());
    EXPECT_THAT(numbers, ElementsAre(6, 1, 3, 14, 8));
    // The room places its powerups on these spaces.
    const auto isEmpty = [](const SpaceData& space) { return !space.IsOccupied(); };
    EXPECT_EQ(cards[0]->GetRandomSpaceWithCriteria(ZidorCardData::RandomVisit::Powerups, isEmpty)->Value(), 26);
    EXPECT_EQ(cards[1]->GetRandomSpaceWithCriteria(ZidorCardData::RandomVisit::Powerups, isEmpty)->Value(), 35);
    for (const Ref<SpaceData>& space : cards[1]->Spaces()) {
        EXPECT_EQ((space->Value() - 1) / 15, space->Column());
        EXPECT_EQ(cards[1]->GetSpaceByNumber(space->Value()), space);
    }
    EXPECT_EQ(cards[0]->GetSpace(1, 3)->Index(), 16);
}

TEST_F(ZidorCardsTest, DealingDrawsOneRandomNumberPerShuffleStep) {
    const auto generator = New<LCGRandom>(5), reference = New<LCGRandom>(5);
    LCGRandomAdapter random(generator);
    GenerateZidorCards(random, *london, 1);
    for (int32_t i = 0; i < 5 * 14 + 3 * 24; ++i) reference->Int();
    EXPECT_EQ(generator->CurrentSeed(), reference->CurrentSeed());
}

TEST_F(ZidorCardsTest, ScriptDeterminesTheirNumbers) {
    const auto script = GameContent<ProtoScriptedZidorGame>("scripted_zidor_games.first_round");
    const ZidorCards cards = Deal(*london, 1, script);
    for (size_t i = 0; i < 5; ++i)
        if (const auto space = cards[0]->GetSpaceByNumber(script->ZidorBalls[i])) space->DaubSpace(true);
    EXPECT_EQ(cards[0]->FindUncalledBingos(), 1);
    EXPECT_EQ(cards[0]->GetUncalledZidor(0), Pattern("row_3"));
    EXPECT_THROW(Deal(*london, 2, script), InvalidOperationException);
}

TEST_F(ZidorCardsTest, CompletePatternsCanBeCalledOnce) {
    const ZidorCards cards = Deal(*london, 1);
    ZidorCardData& card = *cards[0];
    const auto middle = Pattern("column_3"), row = Pattern("row_1"), corners = Pattern("four_corners");
    Daub(card, {0, 4, 5, 15, 20, 24, 11, 13, 14}); // the middle space is free
    EXPECT_EQ(card.FindUncalledBingos(), 1);
    EXPECT_TRUE(card.CanCallZidor(corners));
    EXPECT_FALSE(card.CanCallZidor(row));
    EXPECT_FALSE(card.MarkZidorCalled(row));

    // One daub completes two patterns. The pattern with the smaller mask comes first.
    Daub(card, {10});
    EXPECT_TRUE(card.CanCallZidor(middle)); // callable even before FindUncalledBingos() finds it
    EXPECT_EQ(card.FindUncalledBingos(), 2);
    EXPECT_EQ(card.FindUncalledBingos(), 0);
    EXPECT_EQ(card.GetUncalledZidor(0), middle);
    EXPECT_EQ(card.GetUncalledZidor(1), row);
    EXPECT_TRUE(card.CanCallBingos({row, middle}));
    EXPECT_FALSE(card.CanCallBingos({row, row}));
    EXPECT_FALSE(card.CanCallBingos({}));

    EXPECT_TRUE(card.MarkZidorCalled(row));
    EXPECT_TRUE(card.MarkZidorCalled(corners));
    EXPECT_FALSE(card.MarkZidorCalled(row));
    EXPECT_FALSE(card.CanCallZidor(row));
    EXPECT_EQ(card.GetCalledZidor(0), row);
    EXPECT_EQ(card.CalledJackpotCount(), 1);
    EXPECT_TRUE(card.IsPartOfZidor(5) && card.IsPartOfJackpot(24));
    EXPECT_FALSE(card.IsPartOfZidor(24) || card.IsPartOfJackpot(5));
    EXPECT_THROW(card.GetUncalledZidor(1), ArgumentOutOfRangeException);

    const auto instant = Pattern("instant_zidor");
    EXPECT_TRUE(card.CanCallZidor(instant));
    card.SetState(ZidorCardData::ECardState::Locked);
    EXPECT_FALSE(card.CanCallZidor(instant));
    Daub(card, {1, 2, 3});
    EXPECT_EQ(card.FindUncalledBingos(), 0);
}

TEST_F(ZidorCardsTest, AJackpotOfTheRoomAndTheBetIsWonOnce) {
    LCGRandomAdapter random = RandomFrom(1);
    const auto corners = Pattern("four_corners");
    const ZidorCards cards = GenerateZidorCards(random, london->ZidorCard, {corners, corners}, 1);
    Daub(*cards[0], {0, 4, 20, 24});
    EXPECT_EQ(cards[0]->FindUncalledBingos(), 1);
}

TEST_F(ZidorCardsTest, AreFilledWhenAllButTheFreeSpaceAreDaubed) {
    const ZidorCards cards = Deal(*london, 1);
    ZidorCardData& card = *cards[0];
    for (int32_t i = 0; i < 25; ++i) {
        EXPECT_FALSE(card.IsFilled());
        if (i != 12) card.DaubSpace(i, i % 2 == 0);
    }
    EXPECT_TRUE(card.IsFilled());
    EXPECT_FALSE(card.IsDaubed(12));
    EXPECT_TRUE(card.IsUserDaub(14));
    EXPECT_FALSE(card.IsUserDaub(13));
    EXPECT_FALSE(card.GetRandomUndaubedSpace());
}

// Space indexes come from clients, so they may be invalid.
TEST_F(ZidorCardsTest, InvalidSpaceIndexesThrow) {
    const ZidorCards cards = Deal(*london, 1);
    ZidorCardData& card = *cards[0];
    for (int32_t index : {-1, 25, 32, INT32_MAX}) {
        EXPECT_THROW(card.GetSpace(index), ArgumentOutOfRangeException);
        EXPECT_THROW(card.DaubSpace(index, true), ArgumentOutOfRangeException);
        EXPECT_THROW(card.ReserveSpace(index), ArgumentOutOfRangeException);
        EXPECT_THROW(card.IsDaubed(index), ArgumentOutOfRangeException);
    }
    EXPECT_THROW(card.GetSpace(5, 0), ArgumentOutOfRangeException);
}

TEST_F(ZidorCardsTest, NeighboursComeInAReproducibleRandomOrder) {
    const ZidorCards cards = Deal(*london, 2);
    ZidorCardData& card = *cards[0];
    const SpaceData& corner = *card.GetSpace(0);
    const std::vector<int32_t> order = card.GetShuffleAdjacentSpaceIndexs(corner);
    EXPECT_THAT(order, testing::UnorderedElementsAre(1, 5, 6));
    EXPECT_EQ(card.GetShuffleAdjacentSpaceIndexs(SpaceData(cards[1], 0, corner.Value())), order);

    EXPECT_THAT(IndexesOf(card.GetRandomUndaubedAdjacentSpace(corner, 2)), ElementsAre(order[0], order[1]));
    EXPECT_THAT(IndexesOf(card.GetRandomUndaubedAdjacentSpace(corner, 0)), ElementsAre(order[0]));
    Daub(card, {order[0]});
    card.ReserveSpace(order[1]);
    EXPECT_THAT(IndexesOf(card.GetRandomUndaubedAdjacentSpace(corner, 8)), ElementsAre(order[2]));

    // Only spaces 6 (next to the corner) and 7 (next to 6) are undaubed, so the path turns back.
    for (int32_t i = 0; i < 25; ++i)
        if (i != 6 && i != 7) Daub(*cards[1], {i});
    const Ref<SpaceData>& start = cards[1]->GetSpace(0);
    EXPECT_THAT(IndexesOf(cards[1]->GetListRandomUndaubedAdjacentSpaceConsecutive(start, 3)), ElementsAre(6, 7, 6));
    EXPECT_THAT(cards[1]->GetListRandomUndaubedAdjacentSpaceConsecutive(start, 0), IsEmpty());
}

// The context in which the expressions of a powerup on `space` are evaluated.
struct PlacedPowerup final : Object, ICardSpaceContext {
    explicit PlacedPowerup(Ref<SpaceData> space) : space(std::move(space)) {}
    static void Describe(DescriptionOf<PlacedPowerup>& type) { type.Implements<ICardSpaceContext>(); }

    Ref<ZidorSim> Sim() const override { return {}; }
    Ref<SpaceData> Space() const override { return space; }
    Ref<SpaceData> GetSpace(int32_t, int32_t row, int32_t column) const override {
        const Ref<ZidorCardData> card = space->Card();
        return card->Proto()->CoordinatesAreValid(column, row) ? card->GetSpace(row, column) : nullptr;
    }

    Ref<SpaceData> space;
};

TEST_F(ZidorCardsTest, FireworkFindsItsValidSpacesAndExclusionZones) {
    const ZidorCards cards = Deal(*london, 1);
    const auto firework = GameContent<ProtoPowerup>("power_ups.firework");
    const auto daubFrom = [&](int32_t space) {
        std::vector<int32_t> daubed;
        const Ref<ICardSpaceContext> context = New<PlacedPowerup>(cards[0]->GetSpace(space));
        for (const Ref<SpaceData>& each : firework->DaubSets[0]->GetValidDaubedSpaces(context)) {
            daubed.push_back(each->Index());
            Daub(*cards[0], {each->Index(), 17}); // these daubs already affect the search for the next space
        }
        return daubed;
    };
    EXPECT_THAT(daubFrom(11), ElementsAre(6, 16));
    EXPECT_THAT(daubFrom(12), ElementsAre(7));
    EXPECT_THAT(daubFrom(20), ElementsAre(15));
    const auto isExcluded = [&](int32_t space) {
        const Ref<ICardSpaceContext> context = New<PlacedPowerup>(cards[0]->GetSpace(space));
        return std::ranges::any_of(firework->ExclusionZones, [&](const auto& zone) { return zone->Evaluate(context); });
    };
    EXPECT_TRUE(isExcluded(4) && isExcluded(20));
    EXPECT_FALSE(isExcluded(5));
}

TEST_F(ZidorCardsTest, SpacesDontKeepTheirCardAlive) {
    WeakRef<ZidorCardData> card;
    Ref<SpaceData> space;
    {
        const ZidorCards cards = Deal(*london, 1);
        card = cards[0];
        space = cards[0]->GetSpace(3);
        EXPECT_EQ(space->Card(), cards[0]);
    }
    EXPECT_FALSE(card.Lock());
}

// The ball calls of a room that calls one ball per second.
struct Calls : IBallCalls {
    std::vector<int32_t> balls;
    ProtoZidorRoom::ERoomType type = ProtoZidorRoom::ERoomType::Classic;

    std::span<const int32_t> Balls() const override { return balls; }
    SimTime GetBallCallTime(int32_t index) const override { return SimTime::FromFrame(index * 1000); }
    SimTimeSpan GetFrameTimeSpan(TimeSpan span) const override {
        return SimTimeSpan::FromFrames(span.ticks / TimeSpan::cTicksPerMillisecond);
    }
    ProtoZidorRoom::ERoomType RoomType() const override { return type; }
};

TEST_F(ZidorCardsTest, BotCallsArePlannedInAdvance) {
    LCGRandomAdapter random = RandomFrom(3);
    Calls room;
    const auto play = [&](int32_t chance, int32_t maxMilliseconds) {
        LCGRandomAdapter dealer = RandomFrom(4);
        const Ref<ZidorCardData> card = GenerateZidorCards(dealer, *london, 1)[0];
        room.balls.clear();
        for (int32_t space : {1, 0, 2, 3, 4, 9, 14, 19, 24}) room.balls.push_back(card->GetSpace(space)->Value());
        std::vector<PlannedCall> calls;
        card->PopulateAutoPlay(calls, &random, room, FixedPointNumber(chance), TimeSpan::FromMilliseconds(500),
                               TimeSpan::FromMilliseconds(maxMilliseconds));
        std::string planned;
        for (const PlannedCall& call : calls)
            planned += Format("{0}:{1} ", call.Pattern->ProtoName(), call.Time.Ticks());
        return planned;
    };
    const int64_t before = random.PeekCurrent();
    EXPECT_EQ(play(1, 500), "column_1:4500 row_5:8500 ");
    EXPECT_EQ(play(0, 500), "");
    EXPECT_EQ(random.PeekCurrent(), before); // no random numbers are drawn if the result is certain

    room.type = ProtoZidorRoom::ERoomType::Single;
    EXPECT_EQ(play(1, 500), "column_1:4500 ");

    // The delay of each call takes one random number.
    room.type = ProtoZidorRoom::ERoomType::Classic;
    LCGRandomAdapter reference(New<LCGRandom>(before));
    const auto delay = [&] { return 500 + (reference.GenerateCanonical() * FixedPointNumber(1000)).ToInt(); };
    const int32_t first = delay(), second = delay();
    EXPECT_EQ(play(1, 1500), Format("column_1:{0} row_5:{1} ", 4000 + first, 8000 + second));
    EXPECT_EQ(random.PeekCurrent(), reference.PeekCurrent());
}

TEST_F(ZidorCardsTest, SingleRoomCardsRevealTheirItems) {
    const ZidorCards cards = Deal(*kitchen, 2);
    EXPECT_NE(cards[0]->RoomSingleCardData()->ItemDistribution()->indexLayout,
              cards[1]->RoomSingleCardData()->ItemDistribution()->indexLayout);
    const bool isFirstLeft = cards[0]->RoomSingleCardData()->ItemDistribution()->indexLayout == 0;
    ZidorCardData& card = *cards[isFirstLeft ? 0 : 1];
    SingleCardData& items = *card.RoomSingleCardData();
    EXPECT_EQ(card.GetSpace(0)->MiniSpaceImage(), "mini_corner_top_left");
    EXPECT_EQ(card.GetSpace(4)->MiniSpaceImage(), "mini_1");
    EXPECT_EQ(card.GetSpace(22)->MiniSpaceImage(), "mini_middle_v");
    EXPECT_EQ(card.GetSpace(2)->MiniSpaceImage(), "");
    EXPECT_TRUE(card.GetRandomUndaubedSpaceIsPartOfItem()->IsPartOfItem());

    items.UpdateRevealImage(1, false);
    EXPECT_TRUE(card.GetSpace(6)->IsRevealedPartImage());
    EXPECT_FALSE(card.GetSpace(6)->IsRevealedFullImage());
    for (int32_t item : {1, 2}) items.UpdateRevealImage(item, true);
    EXPECT_TRUE(card.GetSpace(6)->IsRevealedFullImage());
    EXPECT_EQ(items.RevealedSingleItemTypeDic().At(items.ZidorConditions()[0]->Item), 2);

    LCGRandomAdapter random = RandomFrom(1);
    for (int32_t count : {0, 5})
        EXPECT_THROW(GenerateZidorCards(random, *kitchen, count, kitchen->BetLevels[0]), ArgumentException);
}

TEST_F(ZidorCardsTest, AreUnchangedAfterSerialization) {
    const Ref<ZidorCardData> card = Deal(*kitchen, 1)[0];
    const auto purse = GameContent<ProtoPowerup>("power_ups.purse");
    card->DaubSpace(0, true, {0, 7, purse});
    card->ReserveSpace(8);
    card->GetSpace(7)->SetPowerup(purse);
    card->RoomSingleCardData()->UpdateRevealImage(2, true);
    card->MarkZidorCalled(Pattern("instant_zidor"));

    const auto cache = Serialization::TypeHandler::Cache::Global()->CreateCache();
    TryRegisterLoad(*cache, Ref<IProtoResolver>(MetaTest::CompiledGameContent().root));
    const std::string sent = Serialization::SerializationUtil::SerializeToBase64(card);
    const auto copy = Serialization::SerializationUtil::DeserializeFromBase64<Ref<ZidorCardData>>(sent, cache, true);
    EXPECT_EQ(Serialization::SerializationUtil::SerializeToBase64(copy), sent);
    EXPECT_TRUE(copy->IsUserDaub(0) && copy->IsReservedToBeDaubed(8));
    EXPECT_EQ(copy->GetSpace(0)->DaubedFromPowerup(), card->GetSpace(0)->DaubedFromPowerup());
    EXPECT_EQ(copy->GetSpace(7)->Powerup(), purse);
    EXPECT_EQ(copy->GetSpace(7)->Card(), copy);
    EXPECT_EQ(copy->GetCalledZidor(0), Pattern("instant_zidor"));
    EXPECT_EQ(copy->RoomSingleCardData()->RevealedFullImageItems(), std::vector{2});
}

} // namespace
} // namespace Vintrel::Sim::ZidorSim
