#include "client/fixtures/BinderFixture.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "screens/binding/binders/LabelBinders.h"
#include "screens/binding/binders/TemplateLoaderBinder.h"
#include "screens/binding/lists/ArrayBinders.h"
#include "screens/ui/scroll/KestruneBinders.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

class NamedModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<NamedModel>& type);
    explicit NamedModel(std::string name) : Name(std::move(name)) {}
    Own<StringModel> Name;
    Own<ArrayModel> Offers;
};
QZ_SCREEN_DATA(NamedModel, NamedModelCollection, Name, Offers)

// Stands in for the component that plays a template's timelines, and logs the calls.
namespace Known {
class ElementTransitionTimeline final : public Component {
public:
    static void Describe(DescriptionOf<ElementTransitionTimeline>& type) {
        type.Base<Component>();
        type.Constructor<>();
        type.Method("PlayIntro", &ElementTransitionTimeline::PlayIntro);
        type.Method("PlayOutro", &ElementTransitionTimeline::PlayOutro);
    }
    void PlayIntro() { played.push_back("intro"); }
    void PlayOutro(const std::string& resolution) { played.push_back("outro " + resolution); }
    Log played;
};
} // namespace Known

struct ListBindersTest : BinderFixture {
    Ref<ArrayModel> rooms = Model<ArrayModel>("Rooms");
    SceneObject& list = Child("List");

    ListBindersTest() {
        for (const char* name : {"Lima", "Oslo", "Rome"}) rooms->Add(New<NamedModel>(name));
    }
    // Returns an object with a label that shows the name of its list element.
    static Ref<SceneObject> Row(const char* key = ".Name") {
        const Ref<SceneObject> row = New<SceneObject>();
        row->Add<RelativeBindingContainer>();
        row->Add<Label>();
        row->Add<LabelBinder>().DataKey = DataKeyRoot::Parse(key);
        return row;
    }
    Log Shown(const SceneObject& parent) {
        stage.Frame();
        Log texts;
        for (const Label* label : parent.GetAllBelow<Label>(Among::Active)) texts.push_back(label->_text);
        return texts;
    }
};

} // namespace

TEST_F(ListBindersTest, AListCanBeInsideARowOfAnother) {
    const auto offers = rooms->At<NamedModel>(1)->Offers;
    for (const char* name : {"a", "b", "c", "d"}) offers->Add(New<NamedModel>(name));
    const auto others = Model<ArrayModel>("Offers");
    for (const char* name : {"x", "y", "z"}) others->Add(New<NamedModel>(name));
    list.Add<RelativeBindingContainer>().SetRelativeKeyPrefix(DataKeyRoot::Parse("Rooms[1]"));
    auto& binder = Put<ArrayTemplateBinder>(list, ".Offers", [](auto& b) {
        b._template = Row();
        b._maxElements = 3;
    });
    EXPECT_THAT(Shown(list), ElementsAre("a", "b", "c"));
    offers->RemoveFromBeginning();
    EXPECT_THAT(Shown(list), ElementsAre("b", "c", "d"));
    others->RemoveFromBeginning();
    EXPECT_THAT(Shown(list), ElementsAre("b", "c", "d")) << "a change to another list mustn't affect this one";
    list.Get<RelativeBindingContainer>()->SetRelativeKeyPrefix(DataKeyRoot::Parse("Rooms[0]"));
    EXPECT_THAT(Shown(list), ElementsAre());
    EXPECT_EQ(binder.DataCount(), 0);
}

TEST_F(ListBindersTest, ASecondQuickTapDoesntAffectTheNextElement) {
    const Ref<SceneObject> row = Row();
    row->Place.size = {200, 50};
    row->Add<Button>();
    Put<ArrayTemplateBinder>(list, "Rooms", [&](auto& b) {
        b._template = row;
        b._maxElements = 1;
    });
    EXPECT_THAT(Shown(list), ElementsAre("Lima"));
    SceneObject& first = *list.Children()[0];
    first.Get<Button>()->Clicked.Add(WeakAction<>::Unsafe([&] { rooms->RemoveFromBeginning(); }));
    const auto tap = [&] {
        const Vec2 at = LocalToScreen(first, first.Area.Center());
        stage.Device->Input.Press(0, at), stage.Play(0.05);
        stage.Device->Input.Release(0, at), stage.Play(0.05);
    };
    for (int taps = 0; taps < 2; ++taps) tap();
    EXPECT_THAT(Shown(list), ElementsAre("Oslo"));
    stage.Play(0.4);
    tap();
    EXPECT_THAT(Shown(list), ElementsAre("Rome"));
}

TEST_F(ListBindersTest, AFingerDoesntTapAnElementThatMovesUnderIt) {
    const Ref<SceneObject> row = Row();
    row->Place.size = {200, 50};
    row->Add<Button>(), row->Add<KestruneCellView>();
    list.Place.size = {200, 50};
    list.Add<ScrollView>(), list.Add<Kestrune>();
    Put<ScrollerController>(list, "Rooms", [&](auto& c) { c.Template = row; });
    Put<KestruneBinder>(list, "Rooms");
    EXPECT_THAT(Shown(list), ElementsAre("Lima"));
    SceneObject& cell = list.Get<Kestrune>()->GetActiveCellViews().at(0)->Owner();
    int32_t taps = 0;
    cell.Get<Button>()->Clicked.Add(WeakAction<>::Unsafe([&] { ++taps; }));
    const Vec2 at = LocalToScreen(cell, cell.Area.Center());
    for (const bool isTaken : {true, false}) {
        stage.Play(0.5);
        stage.Device->Input.Press(0, at), stage.Play(0.05);
        if (isTaken) rooms->RemoveFromBeginning(); // as if another player had taken it
        stage.Play(0.05);
        stage.Device->Input.Release(0, at), stage.Play(0.05);
        EXPECT_THAT(Shown(list), ElementsAre("Oslo"));
        EXPECT_EQ(taps, isTaken ? 0 : 1);
    }
}

TEST_F(ListBindersTest, EachElementCanNameItsTemplate) {
    const auto mixed = Model<ArrayModel>("Mixed");
    mixed->Add(New<CellViewTemplateNameModel>("/UI/Row"));
    mixed->Add(New<TemplateModel>("/UI/None"));
    mixed->Add(New<StringModel>("plain"));
    auto& binder = Put<ArrayTemplateAssetBinder>(list, "Mixed", [](auto& b) {
        b._fallbackTemplate = Row("Rooms[0].Name");
        b._destroyTemplatesOnRefresh = true;
    });
    const LogWatch log;
    stage.Frame();
    ASSERT_EQ(list.Children().size(), 2u);
    EXPECT_EQ(list.Children()[0]->Name, "Row");
    EXPECT_EQ(list.Children()[1]->Get<RelativeBindingContainer>()->RelativeKeyPrefix(), DataKeyRoot::Parse("Mixed[2]"));
    EXPECT_THAT(log.Messages(), testing::Contains("There is no template for Mixed[1]."));
    const Handle<SceneObject> before = list.Children()[0].Get();
    binder.ClearAndPopulate();
    stage.Frame();
    EXPECT_FALSE(before);
    EXPECT_EQ(list.Children().size(), 2u);
}

TEST_F(ListBindersTest, ExistingObjectsShowTheElementsInOrder) {
    std::vector<Handle<SceneObject>> members;
    for (int i = 0; i < 4; ++i) members.emplace_back(Row()->Instantiate(&list).Get());
    Put<ArrayAssociationBinder>(list, "Rooms", [&](auto& b) { b._members = members; });
    Put<ArrayLengthVisibilityBinder>(list, "Rooms",
                                     [&](auto& b) { b.LengthTargets = {{.ArrayLength = 4, .Target = members[3]}}; });
    EXPECT_THAT(Shown(list), ElementsAre("Lima", "Oslo", "Rome"));
    rooms->Add(New<NamedModel>("Bern"));
    EXPECT_THAT(Shown(list), ElementsAre("Lima", "Oslo", "Rome", "Bern"))
        << "the fourth object must appear once it has an element";
}

TEST_F(ListBindersTest, PagesFollowTheirModels) {
    auto& view = list.Add<ScrollView>();
    view._content = &Child("Content", &list);
    view._snaps = true;
    const auto page = Model<IntModel>("Page", 2);
    Put<ScrollSnapBinder>(list, "Rooms", [](auto& b) { b._template = Row(); });
    Put<ScrollSnapJumpToIndexBinder>(list, "Page");
    EXPECT_THAT(Shown(*view._content), ElementsAre("Lima", "Oslo", "Rome"));
    EXPECT_EQ(view.Page(), 2);
    page->Set(1);
    stage.Frame();
    EXPECT_EQ(view.Page(), 1);
}

TEST_F(ListBindersTest, LoadedTemplatesShowTheirModel) {
    const auto banner = Model<TemplateModel>("Banner", "/UI/Row");
    Put<TemplateLoaderBinder>(list, "Banner", [](auto& b) { b._identifierString = "shop"; });
    const auto& actions = ui->UIActionRegistry;
    stage.Frame();
    EXPECT_EQ(list.Children().size(), 0u) << "nothing may be shown while the template is loading";
    actions->TriggerAction("play_prefab_intro_timeline", std::string("shop"));
    loader->Waiting.at(0)();
    ASSERT_EQ(list.Children().size(), 1u);
    EXPECT_EQ(list.Children()[0]->Get<RelativeBindingContainer>()->RelativeKeyPrefix(), DataKeyRoot::Parse("Banner"));

    const Ref<SceneObject> played = New<SceneObject>();
    played->Name = "Played";
    played->Add<Known::ElementTransitionTimeline>();
    banner->Set(played);
    stage.Frame();
    ASSERT_EQ(list.Children().size(), 1u);
    actions->TriggerAction("play_prefab_outro_timeline", ActionParams{std::string("shop")});
    actions->TriggerAction("play_prefab_outro_timeline", ActionParams{std::string("lobby")});
    EXPECT_THAT(list.Children()[0]->Get<Known::ElementTransitionTimeline>()->played,
                ElementsAre("intro", "outro NONE"));
}

} // namespace Brackwen::Client
