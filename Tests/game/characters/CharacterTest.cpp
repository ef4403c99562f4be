#include "game/characters/Character.h"
#include "game/MetaWorld.h"
#include "game/characters/ProtoCharacter.h"
#include "game/zidor/GameContent.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using Vector = Character::Vector;

Vector Position(int32_t x, int32_t y = 0, int32_t z = 0) {
    return {FixedPointNumber(x), FixedPointNumber(y), FixedPointNumber(z)};
}
Character CharacterAt(int32_t x, int32_t radius) {
    return Character(
        {New<TransformComponent>(Position(x)), New<BoundsComponent>(FixedPointNumber(radius), FixedPointNumber(2))});
}

TEST(Character, FindsThePositionBesideAnother) {
    const Character ada = CharacterAt(0, 1), bob = CharacterAt(5, 2);
    EXPECT_EQ(ada.TouchingPositionWith(bob), Position(2));
    EXPECT_EQ(ada.TouchingPositionWith(bob, FixedPointNumber(1)), Position(1));
    EXPECT_EQ(ada.TouchingPositionWith(bob, Position(0, 0, 4)), Position(5, 0, 3));
    EXPECT_EQ(ada.DirTowards(bob), Position(1));
}

TEST(Character, TagsCanPreventActions) {
    const Character ada = CharacterAt(0, 1);
    const Ref<Object> trap = New<TagCollection>();
    EXPECT_FALSE(ada.CantAct());
    ada.Tags->Add("cant_act", trap);
    EXPECT_TRUE(ada.CantAct());
    EXPECT_EQ(ada.TagCount("cant_act"), 1);
    EXPECT_EQ(ada.TagCount("cant_special"), 0);
}

TEST(Character, MissingContentHasDefaults) {
    const auto guide = GameContent<Proto::ProtoCharacter>("characters.guide");
    EXPECT_EQ(guide->StaticRadius, FixedPointNumber::OneHalf);
    EXPECT_EQ(guide->UI3DCameraFOV, 35);
    EXPECT_EQ(guide->UI3DCameraDistance, -4.42f);
    EXPECT_EQ(guide->UI3DFrameRateLimit, 15);
    EXPECT_EQ(guide->Attachments.at(0)->Scale, Vector3<float>::One);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
