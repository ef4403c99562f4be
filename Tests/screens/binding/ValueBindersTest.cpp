#include "client/fixtures/BinderFixture.h"
#include "engine/animation/Animator.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/characters/ProtoCharacter.h"
#include "screens/binding/binders/AnimatorBinders.h"
#include "screens/binding/binders/FillBinders.h"
#include "screens/binding/binders/IdBinders.h"
#include "screens/binding/binders/ImageBinder.h"
#include "screens/binding/binders/LabelBinders.h"
#include "screens/binding/binders/Object3DBinders.h"
#include "screens/binding/binders/PlaybackBinders.h"
#include "screens/binding/binders/StarBinders.h"
#include "screens/binding/binders/TextLocalizer.h"
#include "screens/ui/ColorUtils.h"
#include "screens/ui/scene/UIObject3D.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

struct ValueBindersTest : BinderFixture {
    SceneObject& box = Child("Box");
};

// Binders find this component by the name of its class.
namespace Known {
class LootVomitTarget final : public Component {
public:
    static void Describe(DescriptionOf<LootVomitTarget>& type);
    void FieldsChanged() override { ++changes; }
    std::string TargetId;
    int changes = 0;
};
QZ_COMPONENT(LootVomitTarget, Component, TargetId)
} // namespace Known

} // namespace

TEST_F(ValueBindersTest, CutsTexts) {
    constexpr auto cut = TruncatedTextBinder::Truncate;
    EXPECT_EQ(cut("one two three four", " ", "…", 3), "one two three…");
    EXPECT_EQ(cut("one two three", " ", "…", 3), "one two three");
    EXPECT_EQ(cut("a,b,c", ",", "+", 2), "a,b+");
    EXPECT_EQ(cut("a, b", ", ", "+", 0), "+");
    EXPECT_EQ(cut("Köln!!", "", "", 4), "Köln");
    EXPECT_EQ(cut("abc", "", "+", 4), "abc");
    EXPECT_EQ(cut("", " ", "+", 0), "");
}

TEST_F(ValueBindersTest, WritesPicturesForDigits) {
    const auto value = Model<IntModel>("Value", 25);
    box.Add<Label>();
    Put<LabelSpriteBinder>(box, "Value");
    stage.Frame();
    EXPECT_EQ(box.Get<Label>()->_text, "<sprite=2><sprite=5>");
}

TEST_F(ValueBindersTest, ShowsByHowMuchANumberChanges) {
    const auto coins = Model<IntModel>("Coins", 10);
    SceneObject& change = Child("Change", &box);
    auto& label = change.Add<Label>();
    auto& binder = Put<NumberChangeAnimationBinder>(box, "Coins", [&](auto& b) { b.label = &label; });
    stage.Frame();
    EXPECT_FALSE(label.IsEnabled());
    coins->Set(15);
    stage.Play(0.1);
    EXPECT_EQ(label._text, "+5");
    EXPECT_GT(change.Place.scale.x, 1);
    for (int i = 0; i < 3; ++i) {
        coins->Set(coins->Value() - 3);
        stage.Play(0.13);
    }
    EXPECT_EQ(label._text, "-3");
    EXPECT_EQ(label._color.r, 1);
    stage.Play(2);
    EXPECT_FALSE(label.IsEnabled());
    EXPECT_NEAR(change.Place.position.x, 0, 0.001) << "an interrupted animation must also end at the original position";
    binder.SetIgnorePrevious();
    coins->Set(20);
    stage.Frame();
    EXPECT_FALSE(label.IsEnabled());
    coins->Set(21);
    stage.Frame();
    EXPECT_EQ(label._text, "+1");
}

TEST_F(ValueBindersTest, FillsImagesAndBarsByValue) {
    const auto energy = Model<BoundedNumberModel>("Energy", 10, 20, 15);
    auto& image = box.Add<Image>();
    image._fill = Fill::FromLeft;
    auto& binder = Put<FillBinder>(box, "Energy", [](auto& b) { b.FillMax = 0.8f, b.Reverse = true; });
    stage.Frame();
    EXPECT_FLOAT_EQ(image._fillAmount, 0.4f);
    binder.AnimateToValue = true, binder.Reverse = false, binder.FillMax = 1;
    energy->SetUntyped(20);
    stage.Play(0.1);
    const float halfway = image._fillAmount;
    EXPECT_GT(halfway, 0.4f);
    energy->SetUntyped(10);
    stage.Frame();
    EXPECT_NEAR(image._fillAmount, halfway, 0.1f);
    stage.Play(0.3);
    EXPECT_EQ(image._fillAmount, 0);

    SceneObject& bar = Child("Bar", &box);
    Put<RectTransformCustomSizeBinder>(box, "Energy", [&](auto& b) {
        b._target = &bar;
        b._maxWidth = 400, b._maxHeight = 30, b._ignoreHeight = true;
    });
    energy->SetUntyped(25);
    stage.Frame();
    EXPECT_EQ(bar.Place.size, (Vec2{600, 30}))
        << "a value above the maximum must extend the bar beyond its maximum width";
}

TEST_F(ValueBindersTest, ALatePictureIsIgnoredAfterRebinding) {
    const auto first = Model<SpriteModel>("First", "frame"), second = Model<SpriteModel>("Second", "ribbon");
    auto& image = box.Add<Image>();
    SceneObject& spinner = Child("Spinner", &box);
    auto& binder = Put<ImageBinder>(box, "First", [&](auto& b) {
        b.LoadingImage = &spinner;
        b._setNativeSize = true;
    });
    stage.Frame();
    EXPECT_FALSE(image.IsEnabled());
    binder.DataKey = DataKeyRoot::Parse("Second");
    binder.Rebind();
    ASSERT_EQ(loader->Waiting.size(), 2u);
    loader->Waiting[0]();
    EXPECT_TRUE(spinner.IsActive());
    loader->Waiting[1]();
    EXPECT_EQ(image.GetPicture(), stage.Files.GetPicture("ribbon"));
    EXPECT_TRUE(image.IsEnabled());
    EXPECT_FALSE(spinner.IsActive());
    EXPECT_EQ(box.Place.size, image.GetPicture()->Size());
}

TEST_F(ValueBindersTest, FillsStars) {
    const auto rank = Model<IntModel>("Rank", 2);
    std::vector<Handle<StarControl>> stars;
    for (int i = 0; i < 3; ++i) {
        auto& star = Child("Star", &box).Add<StarControl>();
        star._filledStar = &Child("Full", &star.Owner());
        stars.emplace_back(&star);
    }
    Put<StarBinder>(box, "Rank", [&](auto& b) { b.Stars = stars; });
    const auto filled = [&] {
        stage.Frame();
        std::vector<bool> all;
        for (const auto& star : stars) all.push_back(star->_filledStar->IsActiveSelf());
        return all;
    };
    EXPECT_THAT(filled(), ElementsAre(true, true, false));
    rank->Set(-1);
    EXPECT_THAT(filled(), ElementsAre(false, false, false));
}

TEST_F(ValueBindersTest, SetsIdsOfComponentsFoundByName) {
    const auto id = Model<IntModel>("Id", 7);
    auto& target = box.Add<Known::LootVomitTarget>();
    Put<LootVomitTargetIdBinder>(box, "Id", [](auto& b) { b.PrefixID = "resource_"; });
    Put<TapTipTargetIdBinder>(box, "Id");
    stage.Frame();
    EXPECT_EQ(target.TargetId, "resource_7");
    const int changes = target.changes;
    id->Set(8), id->Set(7);
    stage.Frame();
    EXPECT_EQ(target.changes, changes);
}

TEST_F(ValueBindersTest, TranslatedTextsFollowTheirValues) {
    const auto level = Model<IntModel>("Level", 3);
    const auto rooms = Model<ArrayModel>("Rooms");
    for (const char* name : {"Lima", "Oslo"}) rooms->Add(New<StringModel>(name));
    auto& cell = box.Add<RelativeBindingContainer>();
    cell.SetRelativeKeyPrefix(DataKeyRoot::Parse("Rooms[0]"));
    auto& label = box.Add<Label>();
    label._text = "Level {0} in {1}!";
    SceneObject& inner = Child("Inner", &box);
    inner.Add<Label>()._text = "{0}";
    Put<TextLocalizer>(box, "", [](auto& t) {
        t._formattingRoots = {DataKeyRoot::Parse("Level"), DataKeyRoot::Parse("Rooms[1]")};
    });
    auto& greeting = Child("Greeting", &box).Add<Label>();
    greeting._text = "Welcome!";
    Put<TextLocalizer>(greeting.Owner(), "", [](auto&) {});
    stage.Frame();
    EXPECT_EQ(label._text, "Level 3 in Oslo!");
    greeting._text = "Welcome, Ann!"; // text set by code isn't translated
    level->Set(4), rooms->At<StringModel>(1)->Set("Rome");
    stage.Frame();
    EXPECT_EQ(label._text, "Level 4 in Rome!");
    box.SetActive(false);
    const auto newer = New<PlainProvider>(); // its `Level` replaces the one that the label shows
    newer->AddModel("Level", New<IntModel>(5));
    ui->DataProvidingService->AddDataProvider(newer);
    stage.Frame();
    box.SetActive(true);
    stage.Frame();
    EXPECT_EQ(label._text, "Level 5 in Rome!");
    EXPECT_EQ(greeting._text, "Welcome, Ann!");
}

TEST_F(ValueBindersTest, SetsAnimatorParameters) {
    const auto controller = New<AnimatorController>();
    controller->Parameters = {{"Glow", AnimatorParameterType::Trigger}, {"Open", AnimatorParameterType::Bool}};
    controller->States = {{.name = "Idle"}, {.name = "Glowing"}};
    controller->Transitions = {{.to = "Glowing", .when = {{.parameter = 0}}}};
    auto& animator = box.Add<Animator>();
    animator.SetController(controller);
    const auto count = Model<IntModel>("Count", 2);
    const auto isOpen = Model<BoolModel>("IsOpen", true);
    Put<AnimatorBinder>(box, "Count", [](auto& b) { b.ComparisonValue = 3, b.TriggerName = "Glow"; });
    Put<AnimatorParameterBinder>(box, "IsOpen", [](auto& b) { b.ParameterName = "Open"; });
    stage.Frame();
    EXPECT_TRUE(animator.GetBool("Open"));
    EXPECT_EQ(animator.State(), "Idle");
    count->Set(3);
    stage.Frame();
    EXPECT_EQ(animator.State(), "Glowing");
}

TEST_F(ValueBindersTest, ChoosesTheTimelineByValue) {
    const auto timeline = [](const char* group) {
        const auto made = New<Timeline>();
        made->Length = 1;
        made->Tracks = {{.name = "All"}, {.name = group, .isGroup = true}, {.name = "Rest", .isGroup = true}};
        return made;
    };
    const auto yes = timeline("Gold"), no = timeline("Silver");
    auto& player = box.Add<TimelinePlayer>();
    const auto rank = Model<IntModel>("Rank", 2);
    Put<TimelineBinder>(box, "Rank", [&](auto& b) {
        b.Operation = ComparisonOperators::GreaterThan, b.ComparisonValue = 3;
        b.PlayOnlyIfValueChanged = true;
        b.TimelineIfTrue = yes, b.TimelineIfFalse = no;
    });
    stage.Frame();
    EXPECT_EQ(player.Asset(), no);
    rank->Set(5);
    stage.Play(0.5);
    EXPECT_EQ(player.Asset(), yes);
    rank->Set(7);
    stage.Frame();
    EXPECT_GT(player.Time(), 0.4f) << "the timeline mustn't restart if the comparison still has the same result";

    const auto group = Model<StringModel>("Group");
    Put<TimelineModelWithMuteGroupBinder>(box, "Group", [&](auto& b) { b._playableDirector = &player; });
    stage.Frame();
    group->Set("Gold");
    stage.Frame();
    EXPECT_LT(player.Time(), 0.1f);
    std::vector<bool> muted;
    for (const TimelineTrack& track : yes->Tracks) muted.push_back(track.isMuted);
    EXPECT_THAT(muted, ElementsAre(false, false, true));
}

TEST_F(ValueBindersTest, ObjectsFadeInOnceLoaded) {
    const auto trophy = Model<UIObject3DTemplateModel>("Trophy", "/World/Trophy");
    auto& renderer = box.Add<UIObject3DRenderer_Template>();
    Graphic& image = *renderer.ImageComponent();
    Put<UIObject3DBinder>(box, "Trophy");
    stage.Play(0.3);
    EXPECT_EQ(image._color.a, 0);
    loader->Waiting.at(0)();
    EXPECT_EQ(renderer.Target()->Name, "Target - Trophy");
    stage.Play(0.1);
    EXPECT_GT(image._color.a, 0);
    stage.Play(0.2);
    EXPECT_EQ(image._color, Color());
    trophy->Scale->Set(2);
    stage.Frame();
    EXPECT_EQ(renderer.View().TargetScale, 2);
}

TEST_F(ValueBindersTest, ARemovedCharacterCanBeShownAgain) {
    const auto ada = New<Sim::Proto::ProtoCharacter>();
    ada->ModelTemplate = "Characters/Ada", ada->UI3DAutoScale = true;
    const auto hero = Model<UIObject3DCharacterUXModel>("Hero", ada);
    const auto& renderer = box.Add<UIObject3DRenderer_CharacterUX>();
    const Graphic& image = *renderer.ImageComponent();
    Put<UIObject3DCharacterUXBinder>(box, "Hero");
    const auto load = [&] {
        stage.Frame();
        for (const auto& each : std::exchange(loader->Waiting, {})) each();
        stage.Play(0.3);
        return image._color.a;
    };
    const auto fitted = [&] { return renderer.Target()->Parent()->Place.scale.x; };
    EXPECT_EQ(load(), 1);
    const float before = fitted();
    hero->Clear();
    EXPECT_EQ(load(), 0);
    box.SetActive(false), box.SetActive(true);
    EXPECT_EQ(load(), 0);
    ada->Scale = 2;
    hero->SetModel(ada);
    EXPECT_EQ(load(), 1);
    EXPECT_FLOAT_EQ(fitted(), before / 2) << "the view must also show all of a larger character";
}

TEST(ColorUtilsTest, ParsesHexAndConvertsToHsv) {
    using namespace UI::ColorUtils;
    constexpr struct {
        const char* hex;
        float h, s, v;
    } cCases[] = {{"#0000ff", 240, 1, 1},
                  {"#808080", 0, 0, 0.502f},
                  {"ff8000", 30.1f, 1, 1},
                  {"#0f0", 120, 1, 1},
                  {"#800040", 330, 1, 0.502f}};
    for (const auto& each : cCases) {
        const Color color = GetColorFromHex(each.hex);
        const HSVA hsva = ToHSVA(color);
        EXPECT_NEAR(hsva.h, each.h, 0.1) << each.hex;
        EXPECT_NEAR(hsva.s, each.s, 0.01) << each.hex;
        EXPECT_NEAR(hsva.v, each.v, 0.01) << each.hex;
        EXPECT_EQ(ToColor(hsva).Packed(1), color.Packed(1)) << each.hex;
    }
    EXPECT_EQ(GetColorFromHex("zz"), (Color{0, 0, 0, 1}));
    EXPECT_FALSE(TryGetColorFromHex("ff0000"));
    EXPECT_EQ(TryGetColorFromHex("#f008")->a, 0x88 / 255.0f);
}

} // namespace Brackwen::Client
