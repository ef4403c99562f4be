// Lists that only have objects for their visible elements.
#include "client/fixtures/UIFixture.h"
#include "engine/ui/Image.h"
#include "screens/ui/scroll/ContinuousScrollerController.h"
#include "screens/ui/scroll/KestruneBinders.h"

#include <cmath>

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

// Provides cells of the given sizes. `kinds` has a letter for each cell, which chooses its template: "a" or "b".
class Cells final : public Component, public IKestruneDelegate {
public:
    std::vector<float> sizes;
    std::string kinds;
    Ref<SceneObject> templates[2];
    int asked = 0;

    Cells() {
        for (const char* kind : {"a", "b"}) {
            const Ref<SceneObject> made = New<SceneObject>();
            made->Name = kind;
            made->Add<KestruneCellView>().cellIdentifier = kind;
            templates[*kind - 'a'] = made;
        }
    }
    int32_t GetNumberOfCells(Kestrune&) override { return static_cast<int32_t>(sizes.size()); }
    float GetCellViewSize(Kestrune&, int32_t dataIndex) override { return sizes.at(dataIndex); }
    KestruneCellView* GetCellView(Kestrune& list, int32_t dataIndex, int32_t) override {
        ++asked;
        const bool isB = !kinds.empty() && kinds.at(dataIndex) == 'b';
        return &list.GetCellView(*templates[isB]);
    }
};

struct ScrollListTest : UIFixture {
    SceneObject* view = nullptr;
    Cells* cells = nullptr;

    Kestrune& Open(std::vector<float> sizes, const std::function<void(Kestrune&)>& set = {}, std::string kinds = {}) {
        const Ref<SceneObject> object = New<SceneObject>();
        object->Place.size = {200, 300};
        object->Add<Image>(); // so that it can be touched
        object->Add<ScrollView>();
        const Ref<Kestrune> list = New<Kestrune>();
        if (set) set(*list);
        object->Add(list);
        cells = &object->Add<Cells>();
        cells->sizes = std::move(sizes), cells->kinds = std::move(kinds);
        object->SetParent(&Layer(UILayerId::HUDLayer));
        view = object.Get();
        list->SetDelegate(cells);
        stage.Play(0.03);
        return *list;
    }
    static std::vector<int32_t> Shown(const Kestrune& list) {
        std::vector<int32_t> shown;
        for (const KestruneCellView* cell : list.GetActiveCellViews()) shown.push_back(cell->dataIndex);
        return shown;
    }
};
using enum Kestrune::CellViewPositionEnum;

} // namespace

TEST_F(ScrollListTest, KnowsWhereItsCellsLie) {
    Kestrune& list = Open({100, 50, 80}, [](Kestrune& l) { l.spacing = 10, l.padding.top = 5; });
    EXPECT_EQ(list.GetCellViewIndexAtPosition(125), 1);
    EXPECT_EQ(list.GetCellViewIndexAtPosition(400), 2);
    EXPECT_EQ(list.GetScrollPositionForCellViewIndex(0, Before), 0);
    EXPECT_EQ(list.GetScrollPositionForCellViewIndex(1, Before), 115);
    EXPECT_EQ(list.GetScrollPositionForCellViewIndex(1, After), 165);
    const SceneObject& second = list.GetActiveCellViews()[1]->Owner();
    EXPECT_EQ(AreaInParent(second).size.y, 50);
    EXPECT_EQ(AreaInParent(second).size.x, 200);
    EXPECT_EQ(list.ScrollSize(), 0) << "all of it is seen";
    list.SetScrollPosition(50);
    EXPECT_EQ(list.ScrollPosition(), 0);
}

TEST_F(ScrollListTest, UsesCellsAgainForThoseThatCome) {
    Kestrune& list = Open(std::vector<float>(100, 100), {}, std::string(50, 'a') + std::string(50, 'b'));
    EXPECT_THAT(Shown(list), ElementsAre(0, 1, 2));
    const std::vector<KestruneCellView*> before = list.GetActiveCellViews();
    const int asked = cells->asked;
    list.SetScrollPosition(150);
    stage.Frame();
    const std::vector<KestruneCellView*> after = list.GetActiveCellViews();
    EXPECT_THAT(Shown(list), ElementsAre(1, 2, 3, 4));
    EXPECT_THAT(after, ElementsAre(before[1], before[2], before[0], testing::_));
    EXPECT_EQ(cells->asked, asked + 2);
    for (const KestruneCellView* cell : after) EXPECT_TRUE(cell->IsActive());

    list.SetScrollPosition(8000); // from cell 50 on, all cells use the template "b"
    stage.Frame();
    EXPECT_THAT(Shown(list), ElementsAre(79, 80, 81, 82));
    for (const KestruneCellView* cell : list.GetActiveCellViews()) EXPECT_EQ(cell->cellIdentifier, "b");
    list.ReloadData(true);
    EXPECT_EQ(list.ScrollPosition(), 8000);
    const Ref<SceneObject> bar = New<SceneObject>();
    bar->SetParent(view);
    view->Get<ScrollView>()->_verticalBar = bar.Get();
    list.scrollbarVisibility = Kestrune::ScrollbarVisibilityEnum::Never;
    stage.Frame();
    EXPECT_FALSE(bar->IsActiveSelf());
    EXPECT_EQ(list.ScrollPosition(), 8000);
    cells->sizes.resize(4);
    list.ForceResize();
    EXPECT_THAT(Shown(list), ElementsAre(0, 1, 2, 3)) << "the position is clamped to the shorter list";
    cells->sizes.clear();
    list.ForceResize();
    EXPECT_THAT(Shown(list), ElementsAre());
    list.Snap();
}

TEST_F(ScrollListTest, JumpsSmoothlyToAnElement) {
    Kestrune& list = Open(std::vector<float>(100, 100));
    int arrived = 0;
    list.JumpToDataIndex(40, 0.5f, 0.5f, false, TweenType::easeOutQuad, 1, [&] { ++arrived; });
    stage.Play(0.5);
    EXPECT_NEAR(list.ScrollPosition(), 0.75f * 3900, 1);
    EXPECT_TRUE(list.IsTweening());
    stage.Play(0.51);
    EXPECT_EQ(list.ScrollPosition(), 3900) << "its middle in the middle";
    EXPECT_EQ(arrived, 1);
    list.JumpToDataIndex(99, 0, 0, true, TweenType::immediate, 0, [&] { ++arrived; });
    EXPECT_EQ(list.ScrollPosition(), 9700);
    EXPECT_EQ(arrived, 2);
}

TEST_F(ScrollListTest, ComesToRestAtACell) {
    Kestrune& list = Open(std::vector<float>(20, 100), [](Kestrune& l) {
        l.snapping = true, l.snapVelocityThreshold = 100, l.snapTweenType = TweenType::easeOutQuad,
        l.snapTweenTime = 0.2f;
    });
    struct Hearer final : Object {
        void OnSnapped(const Ref<Kestrune>&, int32_t, int32_t data) { heard.push_back(data); }
        std::vector<int32_t> heard;
    };
    const auto hearer = New<Hearer>();
    list.ScrollerSnapped.Add({hearer, &Hearer::OnSnapped});
    const Vec2 middle = LocalToScreen(*view, view->Area.Center());
    Pointer& finger = stage.Device->Input;
    finger.Press(0, middle), stage.Frame();
    for (float y = 0; y <= 130; y += 10) finger.Move(0, middle + Vec2{0, y}), stage.Frame();
    stage.Play(0.5);
    EXPECT_THAT(hearer->heard, ElementsAre()) << "it is still held";
    finger.Release(0, middle + Vec2{0, 130});
    stage.Play(0.1);
    EXPECT_FALSE(view->Get<ScrollView>()->_inertia);
    stage.Play(0.5);
    EXPECT_EQ(hearer->heard.size(), 1u);
    EXPECT_EQ(list.ScrollPosition(), 100 * static_cast<float>(hearer->heard.at(0)));
    EXPECT_TRUE(view->Get<ScrollView>()->_inertia);
}

TEST_F(ScrollListTest, AnEndlessListGoesOnUnderTheFinger) {
    Kestrune& list = Open({100, 120}, [](Kestrune& l) { l.spacing = 10, l.SetLoop(true); });
    EXPECT_EQ(Shown(list).at(0), 0);
    const float scale = view->GetAbove<Canvas>()->Scale(), round = 240 * scale;
    // Returns where a cell of the first element is on the screen. An endless list may show this element several times.
    const auto place = [&] {
        for (const KestruneCellView* cell : list.GetActiveCellViews())
            if (cell->dataIndex == 0) return LocalToScreen(cell->Owner()).y;
        return NAN;
    };
    const Vec2 middle = LocalToScreen(*view, view->Area.Center());
    Pointer& finger = stage.Device->Input;
    finger.Press(0, middle), stage.Frame();
    finger.Move(0, middle + Vec2{0, 70}), stage.Frame();
    for (int i = 11; i <= 300; ++i) { // scrolls through the whole list several times
        const float before = place();
        finger.Move(0, middle + Vec2{0, static_cast<float>(i) * 7});
        stage.Frame();
        ASSERT_NEAR(std::remainder(place() - before - 7, round), 0, 0.1f) << i;
    }
}

TEST_F(ScrollListTest, WhatIsSeenStaysWhenAListBecomesEndless) {
    Kestrune& list = Open(std::vector<float>(10, 100));
    list.SetScrollPosition(250);
    list.SetLoop(true);
    EXPECT_EQ(list.ScrollPosition(), 1250);
    stage.Frame();
    EXPECT_EQ(Shown(list).at(0), 2);
    list.JumpToDataIndex(9, 0, 0, false, TweenType::immediate, 0);
    EXPECT_EQ(list.ScrollPosition(), 900) << "the shortest way";
    list.JumpToDataIndex(2, 0, 0, false, TweenType::immediate, 0);
    list.SetLoop(false);
    EXPECT_EQ(list.ScrollPosition(), 200);
}

TEST_F(ScrollListTest, AChatShowsWhatWasSaidLast) {
    Kestrune& list = Open({100}, [](Kestrune& l) { l.scrollInversion = true; });
    EXPECT_EQ(AreaInParent(list.GetActiveCellViews()[0]->Owner()).min.y, -300) << "it is at the bottom";
    const auto say = [&](size_t lines) {
        cells->sizes.resize(cells->sizes.size() + lines, 100);
        list.ReloadData(true);
        return Shown(list);
    };
    EXPECT_EQ(say(9).back(), 9);
    view->Place.size.y = 200; // the keyboard appears
    stage.Play(0.03);
    EXPECT_EQ(Shown(list).back(), 9);
    list.SetScrollPosition(150);
    stage.Frame();
    EXPECT_THAT(say(1), ElementsAre(1, 2, 3)) << "the list doesn't move while earlier lines are read";
}

TEST_F(ScrollListTest, TheDataChoosesItsTemplates) {
    struct Talk final : NamedModelCollection, IChatMessage {
        explicit Talk(std::string said) : text(std::move(said)) {}
        std::string GetMessageText() const override { return text; }
        std::string text;
    };
    const auto line = New<SceneObject>();
    line->Place.size = {200, 40};
    line->Add<KestruneCellView>();
    auto& item = line->Add<ChatItem>();
    item.MessageText = &line->Add<Label>(), item.VerticalLayout = line.Get();
    item.MessageText->_wraps = true;
    const auto open = [&]<class T>(const Ref<T>& controller, const Ref<ArrayModel>& data) {
        const auto object = New<SceneObject>();
        object->Place.size = {200, 300};
        object->Add<ScrollView>(), object->Add<Kestrune>();
        controller->Template = line;
        object->Add(controller);
        controller->DataArray = data;
        object->SetParent(&Layer(UILayerId::HUDLayer));
        stage.Play(0.02);
        return object;
    };
    const auto talk = New<ArrayModel>();
    for (const char* said : {"Hi!", "A long story that needs several lines, as it has no end."})
        talk->Add(New<Talk>(said));
    const auto chat = open(New<ChatScrollerController>(), talk);
    const auto lines = chat->Get<Kestrune>()->GetActiveCellViews();
    EXPECT_EQ(AreaInParent(lines.at(0)->Owner()).size.y, 40);
    EXPECT_GT(AreaInParent(lines.at(1)->Owner()).size.y, 100);

    // The list is reloaded each time that a template has loaded.
    const auto wanted = New<ArrayModel>(), items = New<ArrayModel>();
    const auto big = New<AssetModel<SceneObject>>("/UI/Friend");
    wanted->Add(big);
    items->Add(New<CellViewTemplateNameModel>("/UI/Friend")), items->Add(New<CellViewTemplateNameModel>("nobody"));
    const auto mixed = open(New<TemplateScrollerController>(), items);
    const auto binder = New<KestruneCellViewBinder>();
    container->Inject(*binder);
    mixed->Add(binder);
    binder->SetDataSource(wanted);
    for (const auto& load : std::exchange(loader->Waiting, {})) load();
    const auto shown = mixed->Get<Kestrune>()->GetActiveCellViews();
    EXPECT_EQ(shown.at(0)->Owner().Name, "Friend");
    EXPECT_EQ(shown.at(1)->Owner().Name, "");
}

TEST_F(ScrollListTest, ModelsMoveLists) {
    Kestrune& list = Open(std::vector<float>(100, 100));
    int arrived = 0;
    struct Hearer final : Object {
        void Hear(const std::string&, const Value&) { ++*arrived; }
        int* arrived;
    };
    const auto hearer = New<Hearer>();
    hearer->arrived = &arrived;
    ui->UIActionRegistry->AddActionListener("there", WeakDelegate(hearer, &Hearer::Hear));
    auto& binder = view->Add<KestruneJumptoElementBinder>();
    const auto request = New<KestruneDataModel>();
    binder.SetDataSource(request);
    binder._kestrune = &list;
    request->Set({.DataIndex = 7, .TweenType = TweenType::linear, .Duration = 0.2f, .JumpFinishAction = "there"});
    request->DispatchDeferredChangeEvents();
    stage.Play(0.1);
    EXPECT_EQ(arrived, 0);
    stage.Play(0.12);
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(list.ScrollPosition(), 700);

    view->Add<ContinuousScrollerController>();
    const Ref<BoolModel> isWanted = New<BoolModel>(true);
    list.GetActiveCellViews()[0]->Owner().Add<ContinuousScrollerTargetBinder>().SetDataSource(isWanted);
    EXPECT_FALSE(isWanted->Value());
    const Ref<BoolModel> moves = New<BoolModel>(false);
    auto& switches = view->Add<VerticalScrollingBinder>();
    switches.ScrollRect = view->Get<ScrollView>();
    switches.SetDataSource(moves);
    EXPECT_FALSE(view->Get<ScrollView>()->_vertical);
}

TEST(TweenTypes, FollowTheirCurves) {
    EXPECT_EQ(TweenBetween(TweenType::easeOutQuad, 0, 100, 0.5f), 75);
    EXPECT_EQ(TweenBetween(TweenType::easeInOutElastic, 10, 20, 1), 20);
    EXPECT_NEAR(TweenBetween(TweenType::easeInOutBack, 0, 1, 0.25f), -0.0996f, 1e-3f);
    EXPECT_NEAR(TweenBetween(TweenType::spring, 0, 1, 0.5f), 1.0256f, 0.05f);
    for (const Enumerator& type : TypeOf<TweenType>().Enumerators())
        if (type.name != "easeInExpo")
            EXPECT_NEAR(TweenBetween(static_cast<TweenType>(type.value), 3, 4, 1), 4, 1e-3f) << type.name;
}

} // namespace Brackwen::Client
