// Tests lists that only create objects for their visible elements.
#include "client/fixtures/UIFixture.h"
#include "engine/ui/Image.h"
#include "screens/ui/scroll/ContinuousScrollerController.h"
#include "screens/ui/scroll/KestruneBinders.h"

#include <cmath>

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

// Provides cells of the given sizes. Each letter of `kinds`, "a" or "b", selects the template for one cell.
class Cells final : public Component, public IKestruneDelegate {
public:
    std::vector<float> sizes;
    std::string kinds;
    Ref<SceneObject> templates[2];
    int requestedCells = 0;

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
        ++requestedCells;
        const bool isB = !kinds.empty() && kinds.at(dataIndex) == 'b';
        return &list.GetCellView(*templates[isB]);
    }
};

struct ScrollListTest : UIFixture {
    SceneObject* view = nullptr;
    Cells* cells = nullptr;

    Kestrune& OpenList(std::vector<float> sizes, const std::function<void(Kestrune&)>& set = {},
                       std::string kinds = {}) {
        const Ref<SceneObject> object = New<SceneObject>();
        object->Place.size = {200, 300};
        object->Add<Image>(); // makes the list touchable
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
    static std::vector<int32_t> VisibleIndexes(const Kestrune& list) {
        std::vector<int32_t> shown;
        for (const KestruneCellView* cell : list.GetActiveCellViews()) shown.push_back(cell->dataIndex);
        return shown;
    }
};
using enum Kestrune::CellViewPositionEnum;

} // namespace

TEST_F(ScrollListTest, ComputesPositionsOfCellsWithSpacingAndPadding) {
    Kestrune& list = OpenList({100, 50, 80}, [](Kestrune& l) { l.spacing = 10, l.padding.top = 5; });
    EXPECT_EQ(list.GetCellViewIndexAtPosition(125), 1);
    EXPECT_EQ(list.GetCellViewIndexAtPosition(400), 2);
    EXPECT_EQ(list.GetScrollPositionForCellViewIndex(0, Before), 0);
    EXPECT_EQ(list.GetScrollPositionForCellViewIndex(1, Before), 115);
    EXPECT_EQ(list.GetScrollPositionForCellViewIndex(1, After), 165);
    const SceneObject& second = list.GetActiveCellViews()[1]->Owner();
    EXPECT_EQ(AreaInParent(second).size.y, 50);
    EXPECT_EQ(AreaInParent(second).size.x, 200);
    EXPECT_EQ(list.ScrollSize(), 0) << "a list that is completely visible mustn't scroll";
    list.SetScrollPosition(50);
    EXPECT_EQ(list.ScrollPosition(), 0);
}

TEST_F(ScrollListTest, ReusesCellsThatScrollOutOfView) {
    Kestrune& list = OpenList(std::vector<float>(100, 100), {}, std::string(50, 'a') + std::string(50, 'b'));
    EXPECT_THAT(VisibleIndexes(list), ElementsAre(0, 1, 2));
    const std::vector<KestruneCellView*> before = list.GetActiveCellViews();
    const int requestedCells = cells->requestedCells;
    list.SetScrollPosition(150);
    stage.Frame();
    const std::vector<KestruneCellView*> after = list.GetActiveCellViews();
    EXPECT_THAT(VisibleIndexes(list), ElementsAre(1, 2, 3, 4));
    EXPECT_THAT(after, ElementsAre(before[1], before[2], before[0], testing::_));
    EXPECT_EQ(cells->requestedCells, requestedCells + 2);
    for (const KestruneCellView* cell : after) EXPECT_TRUE(cell->IsActive());

    list.SetScrollPosition(8000); // from cell 50 on, all cells use the template "b"
    stage.Frame();
    EXPECT_THAT(VisibleIndexes(list), ElementsAre(79, 80, 81, 82));
    for (const KestruneCellView* cell : list.GetActiveCellViews()) EXPECT_EQ(cell->cellIdentifier, "b");
    list.ReloadData(true);
    EXPECT_EQ(list.ScrollPosition(), 8000);
    list.ReloadData(), list.SetScrollPosition(8000); // returns to its position within the same frame
    stage.Frame();
    EXPECT_THAT(VisibleIndexes(list), ElementsAre(79, 80, 81, 82));
    const Ref<SceneObject> bar = New<SceneObject>();
    bar->SetParent(view);
    view->Get<ScrollView>()->_verticalBar = bar.Get();
    list.scrollbarVisibility = Kestrune::ScrollbarVisibilityEnum::Never;
    stage.Frame();
    EXPECT_FALSE(bar->IsActiveSelf());
    EXPECT_EQ(list.ScrollPosition(), 8000);
    cells->sizes.resize(4);
    list.ForceResize();
    EXPECT_THAT(VisibleIndexes(list), ElementsAre(0, 1, 2, 3)) << "the position must be clamped to the shorter list";
    cells->sizes.clear();
    list.ForceResize();
    EXPECT_THAT(VisibleIndexes(list), ElementsAre());
    list.Snap();
}

TEST_F(ScrollListTest, JumpsSmoothlyToAnElement) {
    Kestrune& list = OpenList(std::vector<float>(100, 100));
    int arrived = 0;
    list.JumpToDataIndex(40, 0.5f, 0.5f, false, TweenType::easeOutQuad, 1, [&] { ++arrived; });
    stage.Play(0.5);
    EXPECT_NEAR(list.ScrollPosition(), 0.75f * 3900, 1);
    EXPECT_TRUE(list.IsTweening());
    stage.Play(0.51);
    EXPECT_EQ(list.ScrollPosition(), 3900) << "the middle of the cell must be in the middle of the view";
    EXPECT_EQ(arrived, 1);
    list.JumpToDataIndex(99, 0, 0, true, TweenType::immediate, 0, [&] { ++arrived; });
    EXPECT_EQ(list.ScrollPosition(), 9700);
    EXPECT_EQ(arrived, 2);
}

TEST_F(ScrollListTest, SnapsToACellAfterScrolling) {
    Kestrune& list = OpenList(std::vector<float>(20, 100), [](Kestrune& l) {
        l.snapping = true, l.snapVelocityThreshold = 100, l.snapTweenType = TweenType::easeOutQuad,
        l.snapTweenTime = 0.2f;
    });
    struct SnapLog final : Object {
        void OnSnapped(const Ref<Kestrune>&, int32_t, int32_t data) { dataIndexes.push_back(data); }
        std::vector<int32_t> dataIndexes;
    };
    const auto snaps = New<SnapLog>();
    list.ScrollerSnapped.Add({snaps, &SnapLog::OnSnapped});
    const Vec2 middle = LocalToScreen(*view, view->Area.Center());
    Pointer& finger = stage.Device->Input;
    finger.Press(0, middle), stage.Frame();
    for (float y = 0; y <= 130; y += 10) finger.Move(0, middle + Vec2{0, y}), stage.Frame();
    stage.Play(0.5);
    EXPECT_THAT(snaps->dataIndexes, ElementsAre()) << "the list mustn't snap while a finger holds it";
    finger.Release(0, middle + Vec2{0, 130});
    stage.Play(0.1);
    EXPECT_FALSE(view->Get<ScrollView>()->_inertia);
    stage.Play(0.5);
    EXPECT_EQ(snaps->dataIndexes.size(), 1u);
    EXPECT_EQ(list.ScrollPosition(), 100 * static_cast<float>(snaps->dataIndexes.at(0)));
    EXPECT_TRUE(view->Get<ScrollView>()->_inertia);
}

TEST_F(ScrollListTest, LoopingListsFollowTheFingerAcrossTheirEnd) {
    Kestrune& list = OpenList({100, 120}, [](Kestrune& l) { l.spacing = 10, l.SetLoop(true); });
    EXPECT_EQ(VisibleIndexes(list).at(0), 0);
    const float scale = view->GetAbove<Canvas>()->Scale(), period = 240 * scale;
    // Returns the vertical screen position of a cell that shows the first element. An endless list may have several
    // such cells.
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
        ASSERT_NEAR(std::remainder(place() - before - 7, period), 0, 0.1f) << i;
    }
}

TEST_F(ScrollListTest, VisibleCellsStayWhenAListStartsToLoop) {
    Kestrune& list = OpenList(std::vector<float>(10, 100));
    list.SetScrollPosition(250);
    list.SetLoop(true);
    EXPECT_EQ(list.ScrollPosition(), 1250);
    stage.Frame();
    EXPECT_EQ(VisibleIndexes(list).at(0), 2);
    list.JumpToDataIndex(9, 0, 0, false, TweenType::immediate, 0);
    EXPECT_EQ(list.ScrollPosition(), 900) << "the list must jump to the nearest copy of the cell";
    list.JumpToDataIndex(2, 0, 0, false, TweenType::immediate, 0);
    list.SetLoop(false);
    EXPECT_EQ(list.ScrollPosition(), 200);
}

TEST_F(ScrollListTest, InvertedListsKeepShowingTheLastCell) {
    Kestrune& list = OpenList({100}, [](Kestrune& l) { l.scrollInversion = true; });
    EXPECT_EQ(AreaInParent(list.GetActiveCellViews()[0]->Owner()).min.y, -300) << "the only cell must be at the bottom";
    const auto addMessages = [&](size_t lines) {
        cells->sizes.resize(cells->sizes.size() + lines, 100);
        list.ReloadData(true);
        return VisibleIndexes(list);
    };
    EXPECT_EQ(addMessages(9).back(), 9);
    view->Place.size.y = 200; // as if the on-screen keyboard had appeared
    stage.Play(0.03);
    EXPECT_EQ(VisibleIndexes(list).back(), 9);
    list.SetScrollPosition(150);
    stage.Frame();
    EXPECT_THAT(addMessages(1), ElementsAre(1, 2, 3))
        << "new lines mustn't move the list while the player reads earlier ones";
}

TEST_F(ScrollListTest, DataDecidesTheHeightAndTemplateOfCells) {
    struct TestMessage final : NamedModelCollection, IChatMessage {
        explicit TestMessage(std::string message) : text(std::move(message)) {}
        std::string GetMessageText() const override { return text; }
        std::string text;
    };
    const auto cellTemplate = New<SceneObject>();
    cellTemplate->Place.size = {200, 40};
    cellTemplate->Add<KestruneCellView>();
    auto& item = cellTemplate->Add<ChatItem>();
    item.MessageText = &cellTemplate->Add<Label>(), item.VerticalLayout = cellTemplate.Get();
    item.MessageText->_wraps = true;
    const auto open = [&]<class T>(const Ref<T>& controller, const Ref<ArrayModel>& data) {
        const auto object = New<SceneObject>();
        object->Place.size = {200, 300};
        object->Add<ScrollView>(), object->Add<Kestrune>();
        controller->Template = cellTemplate;
        object->Add(controller);
        controller->DataArray = data;
        object->SetParent(&Layer(UILayerId::HUDLayer));
        stage.Play(0.02);
        return object;
    };
    const auto messages = New<ArrayModel>();
    for (const char* text : {"Hi!", "A long story that needs several lines, as it has no end."})
        messages->Add(New<TestMessage>(text));
    const auto chat = open(New<ChatScrollerController>(), messages);
    const auto messageCells = chat->Get<Kestrune>()->GetActiveCellViews();
    EXPECT_EQ(AreaInParent(messageCells.at(0)->Owner()).size.y, 40);
    EXPECT_GT(AreaInParent(messageCells.at(1)->Owner()).size.y, 100);

    // The list is reloaded each time a template has loaded.
    const auto templates = New<ArrayModel>(), items = New<ArrayModel>();
    const auto big = New<AssetModel<SceneObject>>("/UI/Friend");
    templates->Add(big);
    items->Add(New<CellViewTemplateNameModel>("/UI/Friend")), items->Add(New<CellViewTemplateNameModel>("nobody"));
    const auto mixed = open(New<TemplateScrollerController>(), items);
    const auto binder = New<KestruneCellViewBinder>();
    container->Inject(*binder);
    mixed->Add(binder);
    binder->SetDataSource(templates);
    for (const auto& load : std::exchange(loader->Waiting, {})) load();
    const auto shown = mixed->Get<Kestrune>()->GetActiveCellViews();
    EXPECT_EQ(shown.at(0)->Owner().Name, "Friend");
    EXPECT_EQ(shown.at(1)->Owner().Name, "");
}

TEST_F(ScrollListTest, BindersScrollListsAndDisableScrolling) {
    Kestrune& list = OpenList(std::vector<float>(100, 100));
    int arrived = 0;
    struct ActionCounter final : Object {
        void OnAction(const std::string&, const Value&) { ++*arrived; }
        int* arrived;
    };
    const auto counter = New<ActionCounter>();
    counter->arrived = &arrived;
    ui->UIActionRegistry->AddActionListener("there", WeakDelegate(counter, &ActionCounter::OnAction));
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
    const Ref<BoolModel> canScroll = New<BoolModel>(false);
    auto& scrollingBinder = view->Add<VerticalScrollingBinder>();
    scrollingBinder.ScrollRect = view->Get<ScrollView>();
    scrollingBinder.SetDataSource(canScroll);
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
