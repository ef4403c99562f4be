#include "game/tags/SerializableRemovalToken.h"
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"

#include <gtest/gtest.h>

namespace Brackwen::Sim {
namespace TagTest {

// A character under the effects of a trap.
struct Scene : Object {
    Ref<TagCollection> tags = New<TagCollection>();
    Ref<FAccumulated> speed = New<FAccumulated>();
    Ref<Tag> trap = New<Tag>(), net = New<Tag>(); // any objects will do
    Ref<SerializableRemovalToken> effects = New<SerializableRemovalToken>();

    static void Describe(DescriptionOf<Scene>& type) {
        using Self = Scene;
        type.Mark(Serialization::SerializedType());
        type.Constructor<>();
        QZ_EACH(QZ_SERIALIZED_FIELD, tags, speed, trap, net, effects)
    }
};

TEST(TagCollection, KeepsATagAsLongAsSomebodyHoldsIt) {
    const auto scene = New<Scene>();
    TagCollection& tags = *scene->tags;
    const auto token = New<WeakToken>();
    tags.Add("cant_act", scene->trap);
    tags.Add("cant_act", scene->net, token);
    tags.Remove("cant_act", scene->trap);
    tags.Remove("cant_act", scene->trap); // no effect: the trap has already released the tag
    EXPECT_TRUE(tags.Contains("cant_act"));
    token->Invoke();
    EXPECT_FALSE(tags.Contains("cant_act"));

    for (int i = 0; i < 2; ++i) tags.Add("slow", scene->trap);
    tags.Remove("slow", scene->trap);
    EXPECT_EQ(tags.Get("slow")->OwnerCount(), 1);
    tags.RemoveAll("slow");
    EXPECT_FALSE(tags.Get("slow"));
}

TEST(SerializableRemovalToken, TakesBackWhatWasAddedBeforeTheStateWasStored) {
    const auto before = New<Scene>();
    before->speed->Accumulate(3);
    before->effects->Add(before->speed->Accumulate(-2));
    before->effects->Add(before->tags, before->tags->Add("slow", before->trap), before->trap);
    before->tags->Add("wet", before->net);

    using namespace Serialization::SerializationUtil;
    const auto scene = DeserializeFromBase64<Ref<Scene>>(SerializeToBase64(before), true);
    EXPECT_EQ(scene->speed->Current(), FixedPointNumber(1));
    scene->effects->Invoke();
    scene->effects->Invoke();
    EXPECT_EQ(scene->speed->Current(), FixedPointNumber(3));
    EXPECT_FALSE(scene->tags->Contains("slow"));
    EXPECT_TRUE(scene->tags->Contains("wet"));
}

} // namespace TagTest
} // namespace Brackwen::Sim
