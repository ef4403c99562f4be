#include "engine/ui/Layout.h"
#include "engine/testing/Stage.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"

#include <cmath>

using namespace Qz;
using namespace Qz::Engine;

namespace {

struct Layouts : testing::Test {
    Stage stage;
    Ref<SceneObject> canvas = New<SceneObject>();
    Ref<SceneObject> group;

    Layouts() {
        canvas->Add(New<Canvas>());
        canvas->SetParent(&stage.Game.Root());
        group = Make(*canvas, {400, 300});
    }
    static Ref<SceneObject> Make(SceneObject& parent, Vec2 size) {
        Ref<SceneObject> made = New<SceneObject>();
        made->Place.size = size;
        made->SetParent(&parent);
        return made;
    }
    // Returns the area of each child as "x,y wxh", measured right and down from the group's upper left corner.
    std::string Places() {
        LayOutNow(*group);
        std::string all;
        for (const auto& child : group->Children()) {
            const Rect area = AreaInParent(*child), outer = group->Area;
            const auto add = [&](float v, const char* end) { all += std::to_string(std::lround(v)) + end; };
            add(area.min.x - outer.min.x, ",");
            add(outer.min.y + outer.size.y - area.min.y - area.size.y, " ");
            add(area.size.x, "x");
            add(area.size.y, all.size() ? "  " : "");
        }
        return all;
    }
    template<class T> T& Add() { return *dynamic_cast<T*>(group->Add(New<T>())); }
};

struct SizeListener : Component, ISizeListener {
    static void Describe(DescriptionOf<SizeListener>& type);
    int calls = 0;
    void SizeChanged() override { ++calls; }
};
QZ_COMPONENT(SizeListener, Component)

} // namespace

TEST_F(Layouts, RowsPlaceTheirChildrenAndCanSetTheirSizes) {
    Row& row = Add<Row>();
    row._spacing = 10;
    row._padding = {5, 5, 5, 5};
    const auto a = Make(*group, {50, 40}), b = Make(*group, {70, 60});
    EXPECT_EQ(Places(), "5,5 50x40  65,5 70x60  ");
    row._align = {1, 0};
    EXPECT_EQ(Places(), "265,255 50x40  325,235 70x60  ");
    row._isReversed = true;
    EXPECT_EQ(Places(), "345,255 50x40  265,235 70x60  ");

    // The first child prefers a width of 100, and the second one takes the remaining width. If _fillsWidth is set, the
    // first child also gets a quarter of the free space.
    row._isReversed = false, row._align = {0, 1};
    row._setsWidth = row._setsHeight = true;
    const Ref<LayoutElement> wants = New<LayoutElement>(), grows = New<LayoutElement>();
    wants->_preferred = {100, 30}, wants->_least = {40, 0};
    grows->_flexible = {3, 1}, grows->_least = {20, 0};
    a->Add(wants), b->Add(grows);
    EXPECT_EQ(Places(), "5,5 100x30  115,5 280x290  ");
    row._fillsWidth = true;
    EXPECT_EQ(Places(), "5,5 165x30  180,5 215x290  ");
    group->Place.size.x = 60; // less than the sum of the minimum widths
    EXPECT_EQ(Places(), "5,5 40x30  55,5 20x290  ");
    wants->_ignoresLayout = true;
    EXPECT_EQ(Places(), "5,5 40x30  5,5 50x290  ");
}

TEST_F(Layouts, AColumnIsAsHighAsItsTexts) {
    Column& column = Add<Column>();
    column._setsWidth = column._setsHeight = column._fillsWidth = true;
    const Ref<SizeFitter> fitter = New<SizeFitter>();
    fitter->_height = Fit::Preferred;
    group->Add(fitter);
    const Ref<Label> label = New<Label>();
    label->_wraps = true;
    label->_text = "One line";
    Make(*group, {0, 0})->Add(label);
    Make(*group, {0, 0})->Add(New<Label>());
    LayOutNow(*group);
    const float line = group->Area.size.y;
    EXPECT_NEAR(line, 38.4f, 1);
    label->_text = "A text that is so much longer than the first one that it needs three lines";
    LayOutNow(*group);
    EXPECT_EQ(label->Layout().LineCount(), 3);
    EXPECT_NEAR(group->Area.size.y, 3 * line, 0.1f);
}

TEST_F(Layouts, AGridFillsItsCellsRowByRowOrColumnByColumn) {
    Grid& grid = Add<Grid>();
    grid._cell = {100, 50};
    grid._spacing = {50, 10};
    for (int i = 0; i < 4; ++i) Make(*group, {1, 1});
    EXPECT_EQ(Places(), "0,0 100x50  150,0 100x50  300,0 100x50  0,60 100x50  ");
    grid._align.x = 0.5f;
    EXPECT_EQ(Places(), "0,0 100x50  150,0 100x50  300,0 100x50  150,60 100x50  ");
    grid._align.x = 0, grid._count = 2;
    EXPECT_EQ(Places(), "0,0 100x50  150,0 100x50  0,60 100x50  150,60 100x50  ");
    grid._isByColumn = true;
    EXPECT_EQ(Places(), "0,0 100x50  0,60 100x50  150,0 100x50  150,60 100x50  ");
    grid._isByColumn = false, grid._sharesRoom = true;
    EXPECT_EQ(Places(), "0,0 175x88  225,0 175x88  0,98 175x88  225,98 175x88  ");
    EXPECT_EQ(WantedHeightOf(*group, 250).preferred, 110);
    group->Children()[0]->SetActive(false);
    group->Children()[2]->SetActive(false);
    EXPECT_EQ(WantedHeightOf(*group, 250).preferred, 50);
}

TEST_F(Layouts, AspectFittersKeepTheirShape) {
    const auto child = Make(*group, {100, 100});
    const Ref<AspectFitter> fitter = New<AspectFitter>();
    fitter->_ratio = 2;
    child->Add(fitter);
    EXPECT_EQ(Places(), "0,50 400x200  ");
    fitter->_mode = AspectMode::CoverParent;
    EXPECT_EQ(Places(), "-100,0 600x300  ");
    fitter->_mode = AspectMode::WidthFollows;
    child->Place.size.y = 60;
    EXPECT_EQ(Places(), "140,120 120x60  ");
}

TEST_F(Layouts, OffsetsPlaceTheCornersRelativeToTheAnchors) {
    const auto child = Make(*group, {0, 0});
    child->Place.anchorMin = {0, 0}, child->Place.anchorMax = {1, 1}, child->Place.pivot = {0.2f, 1};
    SetOffsets(child->Place, {{10, 20}, {-30, -40}});
    EXPECT_EQ(Places(), "10,40 360x240  ");
    EXPECT_EQ(OffsetsOf(child->Place).low, (Vec2{10, 20}));
    EXPECT_EQ(OffsetsOf(child->Place).high, (Vec2{-30, -40}));
}

TEST_F(Layouts, SizeListenersAreCalledOncePerChange) {
    const auto child = Make(*group, {0, 0});
    child->Place.anchorMin = {0, 0}, child->Place.anchorMax = {1, 1};
    const Ref<SizeListener> listener = New<SizeListener>();
    child->Add(listener);
    stage.Play(0.05);
    EXPECT_EQ(listener->calls, 1);
    group->Place.size.x = 500;
    stage.Play(0.05);
    EXPECT_EQ(listener->calls, 2);
}

TEST(Canvases, AreScaledToFitEveryScreen) {
    const struct {
        Vec2 screen, area;
        float scale;
    } cases[] = {{{720, 1280}, {720, 1280}, 1}, {{1440, 3200}, {720, 1600}, 2}, {{768, 1024}, {960, 1280}, 0.8f}};
    for (const auto& [screen, area, scale] : cases) {
        Stage stage({}, {.size = screen});
        const Ref<SceneObject> object = New<SceneObject>();
        const Ref<Canvas> canvas = New<Canvas>();
        object->Add(canvas);
        object->SetParent(&stage.Game.Root());
        stage.Frame();
        EXPECT_EQ(canvas->Scale(), scale);
        EXPECT_NEAR(object->Area.size.x, area.x, 0.01f);
        EXPECT_NEAR(object->Area.size.y, area.y, 0.01f);
        EXPECT_EQ(LocalToScreen(*object, object->Area.min), Vec2{});
    }
}
