#include "game/tags/SerializableRemovalToken.h"
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"

#include <gtest/gtest.h>

namespace Brackwen::Sim {
namespace TagTest {

// A character under the effects of a trap.
struct Character : Object {
    Ref<TagCollection> tags = New<TagCollection>();
    Ref<FAccumulated> speed = New<FAccumulated>();
    Ref<Tag> trap = New<Tag>(), net = New<Tag>(); // tag owners can be objects of any class
    Ref<SerializableRemovalToken> effects = New<SerializableRemovalToken>();

    static void Describe(DescriptionOf<Character>& type) {
        using Self = Character;
        type.Mark(Serialization::SerializedType());
        type.Constructor<>();
        QZ_EACH(QZ_SERIALIZED_FIELD, tags, speed, trap, net, effects)
    }
};

TEST(TagCollection, KeepsATagUntilAllOwnersRemoveIt) {
    const auto character = New<Character>();
    TagCollection& tags = *character->tags;
    const auto token = New<WeakToken>();
    tags.Add("cant_act", character->trap);
    tags.Add("cant_act", character->net, token);
    tags.Remove("cant_act", character->trap);
    tags.Remove("cant_act", character->trap); // no effect, because the trap no longer owns the tag
    EXPECT_TRUE(tags.Contains("cant_act"));
    token->Invoke();
    EXPECT_FALSE(tags.Contains("cant_act"));

    for (int i = 0; i < 2; ++i) tags.Add("slow", character->trap);
    tags.Remove("slow", character->trap);
    EXPECT_EQ(tags.Get("slow")->OwnerCount(), 1);
    tags.RemoveAll("slow");
    EXPECT_FALSE(tags.Get("slow"));
}

TEST(SerializableRemovalToken, RemovesStoredEffectsAfterLoading) {
    const auto before = New<Character>();
    before->speed->Accumulate(3);
    before->effects->Add(before->speed->Accumulate(-2));
    before->effects->Add(before->tags, before->tags->Add("slow", before->trap), before->trap);
    before->tags->Add("wet", before->net);

    using namespace Serialization::SerializationUtil;
    const auto character = DeserializeFromBase64<Ref<Character>>(SerializeToBase64(before), true);
    EXPECT_EQ(character->speed->Current(), FixedPointNumber(1));
    character->effects->Invoke();
    character->effects->Invoke();
    EXPECT_EQ(character->speed->Current(), FixedPointNumber(3));
    EXPECT_FALSE(character->tags->Contains("slow"));
    EXPECT_TRUE(character->tags->Contains("wet"));
}

} // namespace TagTest
} // namespace Brackwen::Sim
