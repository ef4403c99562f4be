// Tests the basic elements of screens.
#include "client/fixtures/UIFixture.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LineRendererPath.h"
#include "screens/binding/binders/ValueBinders.h"
#include "screens/ui/scroll/ContinuousScrollerController.h"
#include "screens/ui/scroll/ScrollMessagers.h"
#include "screens/ui/tabs/TabGroup.h"
#include "screens/ui/widgets/CircleGraphic.h"
#include "screens/ui/widgets/GrayScale.h"
#include "screens/ui/widgets/Placing.h"
#include "screens/ui/widgets/Switches.h"
#include "screens/ui/widgets/TapTipTarget.h"
#include "screens/ui/widgets/Touchables.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

class Item final : public FlexibleGridItem {
public:
    explicit Item(Vec2 size = {}) : _size(size) {}
    Vec2 GetSize() const override { return _size; }

private:
    Vec2 _size;
};

struct WidgetsTest : UIFixture {
    SceneObject& screen = Layer(UILayerId::HUDLayer);

    static SceneObject& Add(SceneObject& parent, Vec2 size = {100, 100}, Vec2 position = {}) {
        const Ref<SceneObject> made = New<SceneObject>();
        made->Place.size = size, made->Place.position = position;
        made->SetParent(&parent);
        return *made;
    }
};

} // namespace

TEST_F(WidgetsTest, LinesArcsAndGrayPicturesAreDrawn) {
    auto& back = Add(screen, {720, 1280}).Add<Image>();
    back._color = Color::FromHex("#7b46f0"), back._bottom = Color::FromHex("#22106a");
    auto& line = Add(screen, {}, {-250, 300}).Add<LineRendererPath>();
    line._color = Color::FromHex("#ffd34d");
    line.points = {{0, 0}, {120, 80}, {260, 20}, {420, 120}, {500, 0}};
    line.width = 18, line.FillAmount = 0.8f, line.FillBorderOpacity = 1;
    for (int i = 0; i < 3; ++i) {
        const auto step = static_cast<float>(i);
        auto& ribbon = Add(screen, {400, 80}, {0, -100 * step}).Add<Image>();
        ribbon._picture = "ribbon", ribbon._gray = step / 2;
        auto& arc = Add(screen, {120, 120}, {-150 + 150 * step, -420}).Add<CircleGraphic>();
        arc.ring = i > 0, arc.ringThickness = 14, arc.arcStart = 90, arc.arcAngle = 100 + 130 * step;
    }
    stage.Frame();
    EXPECT_TRUE(stage.LooksLike("widgets"));
}

TEST_F(WidgetsTest, FlexibleGridsFillRowsAndCentreThem) {
    SceneObject& grid = Add(screen);
    for (const float width : {100, 100, 60}) Add(grid).Add(New<Item>(Vec2{width, 50}));
    auto& flexible = grid.Add<FlexibleGrid>();
    flexible.maxWidth = 300, flexible.scaleToFit = true;
    flexible.Init();
    std::vector<Vec2> places;
    for (const auto& child : grid.Children()) places.push_back(child->Place.position);
    EXPECT_THAT(places, ElementsAre(Vec2{-80, 0}, Vec2{20, 0}, Vec2{100, 0}))
        << "a row with a width of 260 must fit into a grid with a width of 300";
    flexible.maxWidth = 260;
    flexible.Init();
    places.clear();
    for (const auto& child : grid.Children()) places.push_back(child->Place.position);
    EXPECT_THAT(places, ElementsAre(Vec2{-50, 25}, Vec2{50, 25}, Vec2{0, -25}));
    EXPECT_EQ(grid.Place.scale.x, 1.3f);
}

TEST_F(WidgetsTest, CellsFillAGridWhenItIsResized) {
    SceneObject& grid = Add(screen, {300, 200});
    for (int i = 0; i < 5; ++i) Add(grid);
    grid.Add<Grid>()._count = 3;
    auto& resize = grid.Add<ResizeGridLayout>();
    EXPECT_FALSE(resize.HasResized());
    grid.Place.size = {300, 200};
    stage.Frame();
    EXPECT_EQ(grid.Get<Grid>()->_cell, (Vec2{100, 100}));
    EXPECT_TRUE(resize.HasResized());
    for (int i = 2; i < 5; ++i) grid.Children()[i]->SetActive(false);
    stage.Frame();
    EXPECT_EQ(grid.Get<Grid>()->_cell, (Vec2{100, 100}))
        << "the size of the cells must only change when the grid is resized";
    grid.Place.size = {300, 100};
    stage.Frame();
    EXPECT_EQ(grid.Get<Grid>()->_cell, (Vec2{150, 100}));
}

TEST_F(WidgetsTest, ATapTipStaysOnTheScreen) {
    const int32_t id = ui->StackPanelManager->ActivatePanel("Proof", UILayerId::TapTipLayer);
    stage.Play(0.1);
    const auto target = New<TapTipTarget>();
    target->TapTipId = "chips", target->AnchorAlignment = TapTipTarget::TapTipAnchor::Bottom, target->Offset = 50;
    SceneObject& chips = Add(screen, {100, 100}, {20, 200});
    chips.Add(target);
    stage.Frame();
    const SceneObject& tip = ui->StackPanelManager->GetPanel(id)->Owner();
    const auto show = [&](const char* name) {
        ui->UIActionRegistry->TriggerAction("show_tap_tip", ShowTapTipParam{name, id});
        stage.Frame();
        return Vec2{std::round(tip.Place.position.x), std::round(tip.Place.position.y)};
    };
    EXPECT_EQ(show("gold"), Vec2());
    EXPECT_EQ(show("chips"), (Vec2{20, 150}));
    chips.Place.position = {350, -900};
    stage.Frame();
    EXPECT_EQ(show("chips"), (Vec2{60, -340}))
        << "the tip, which is 600 units wide and high, must be moved onto the screen";
    ui->StackPanelManager->DeactivatePanel(UILayerId::TapTipLayer, id, true);

    chips.Place.position = {0, 640};
    stage.Frame();
    const auto text = New<GenericTapTipIntent>();
    text->Message = "Chips buy cards. You win more of them with each bingo, and get some as a gift every day.";
    ui->StackPanelManager->ActivateTapTip("chips", text);
    stage.Frame();
    const SceneObject& grown = ui->StackPanelManager->TopLevelPanel()->Owner();
    EXPECT_EQ(std::round(grown.Place.position.y + grown.Area.size.y / 2), 640)
        << "a tip that is as high as its text must be moved onto the screen, too";
}

TEST_F(WidgetsTest, PressAndHoldToggleSwapsObjectsWhilePressed) {
    SceneObject& card = Add(screen);
    card.Add<Image>();
    SceneObject &front = Add(card), &back = Add(card), &hidden = Add(card);
    back.SetActive(false), hidden.SetActive(false);
    auto& hold = card.Add<PressAndHoldToggle>();
    hold._toHide = {&front, &hidden}, hold._toShow = {&back};
    PointerEvent event;
    hold.OnPointerDown(event), hold.OnPointerDown(event); // two fingers press the card
    EXPECT_TRUE(back.IsActive() && !front.IsActive());
    hold.OnPointerUp(event);
    EXPECT_TRUE(!back.IsActive() && front.IsActive() && !hidden.IsActive());
}

TEST_F(WidgetsTest, IntBinderChoosesTheActiveObject) {
    SceneObject& rank = Add(screen);
    SceneObject* const medals[] = {&Add(rank), &Add(rank), &Add(rank)};
    auto& binder = rank.Add<IntBinder>();
    const auto shown = New<ActiveObjectBaseOnIntValue>();
    shown->targetObjects = {medals[0], medals[1], medals[2]};
    rank.Add(shown);
    EXPECT_TRUE(medals[0]->IsActive() && !medals[1]->IsActive() && !medals[2]->IsActive());
    for (const int32_t value : {1, 3, 2, -1}) {
        binder.SetDataSource(New<IntModel>(value));
        for (int32_t i = 0; i < 3; ++i) EXPECT_EQ(medals[i]->IsActive(), i == value) << value;
    }
}

TEST_F(WidgetsTest, AToggleShowsItsElement) {
    SceneObject &box = Add(screen), &details = Add(screen);
    auto& toggle = box.Add<Toggle>();
    const auto element = New<ToggleElement>();
    element->Element = &details;
    box.Add(element);
    EXPECT_FALSE(details.IsActive());
    toggle.Set(true);
    EXPECT_TRUE(details.IsActive());
    box.SetActive(false), box.SetActive(true);
    EXPECT_FALSE(details.IsActive()) << "a toggle must be reset to DefaultEnabled each time it is enabled";
    screen.Add<ToggleGroup>();
    box.Add<AddToToggleGroup>();
    stage.Frame(), stage.Frame();
    EXPECT_EQ(toggle._group.Get(), screen.Get<ToggleGroup>());
    EXPECT_EQ(box.Get<AddToToggleGroup>(), nullptr);
}

TEST_F(WidgetsTest, RemovingGrayScaleRestoresTheColor) {
    SceneObject& text = Add(screen);
    auto& label = text.Add<Label>();
    label._color = {1, 0, 0, 1};
    auto& gray = text.Add<TextChangeGrayScale>();
    gray.SetGrayScale(true), gray.SetGrayScale(true);
    EXPECT_EQ(label._color, (Color{0.5f, 0.5f, 0.5f, 1}));
    gray.SetGrayScale(false);
    EXPECT_EQ(label._color, (Color{1, 0, 0, 1}));
    gray.SetGrayScale(false);
    EXPECT_EQ(label._color, (Color{1, 0, 0, 1}));
}

TEST_F(WidgetsTest, NameInputRejectsDisallowedCharacters) {
    SceneObject& field = Add(screen);
    auto& input = field.Add<InputField>();
    auto& validator = field.Add<QzENameInputValidator>();
    input.OnText(" a!Z 7_€é\\名ßİ");
    EXPECT_EQ(input.Text(), "aZ 7_éßİ");
    input.Set("");
    validator.AllowPunctuation = true;
    input.OnText("O’Brien¿–©");
    validator.AllowSymbol = true;
    input.OnText("£°×名");
    EXPECT_EQ(input.Text(), "O’Brien¿–£°×");
}

TEST_F(WidgetsTest, AButtonShowsItsStateOnAllItsGraphics) {
    SceneObject& object = Add(screen);
    auto& frame = object.Add<Image>();
    auto& icon = Add(object).Add<Image>();
    icon._picture = "ribbon";
    const auto button = New<QzButton>();
    button->TargetGraphics = {&frame, &icon};
    button->_transition = QzButton::Transition::SpriteSwap, button->_pressedPicture = "frame";
    object.Add(button);
    PointerEvent event;
    button->OnPointerDown(event), stage.Frame();
    EXPECT_EQ(frame._picture + " " + icon._picture, "frame frame");
    icon._picture = "star"; // as if a binder had changed the icon while the button is pressed
    button->OnPointerUp(event), stage.Play(0.2);
    EXPECT_EQ(frame._picture + " " + icon._picture, " star");
}

TEST_F(WidgetsTest, ScrollerCentresOnTheMiddleOfRequestedObjects) {
    SceneObject& view = Add(screen, {100, 100});
    auto& scroll = view.Add<ScrollView>();
    SceneObject& content = Add(view, {100, 1100});
    scroll._content = &content;
    view.Place.scale = {0.5f, 0.5f}; // as in a dialog that is still opening
    auto& scroller = view.Add<ContinuousScrollerController>();
    scroller.RequestCentering(Add(content, {10, 10}, {0, -300}));
    scroller.RequestCentering(Add(content, {10, 10}, {0, 100}));
    stage.Frame();
    EXPECT_NEAR(scroll.Normalized().y, 0.4f, 1e-4f);
}

TEST_F(WidgetsTest, TabIconsAppearOnTheNamedObject) {
    const Ref<SceneObject> tabTemplate = New<SceneObject>();
    tabTemplate->Add<Image>();
    SceneObject& icon = Add(*tabTemplate);
    icon.Name = "Icon", icon.Add<Image>();
    const auto group = New<IconTabGroup>();
    group->_createTabsOnStart = false;
    group->_tabListRect = group->_selectedTabRect = &Add(screen);
    group->_tabTemplate = group->_selectedTabTemplate = tabTemplate;
    group->_iconObjectName = "Icon", group->_selectedIconObjectName = "Elsewhere";
    screen.Add(group);
    group->CreateTabs({New<TabGroupEntry>("all", "All", nullptr, stage.Files.TryPicture("ribbon"))});
    const TabGroup::Tab& tab = *group->Tabs().at(0);
    EXPECT_EQ(tab.ClickableTab->Get<Image>()->_picture, "");
    EXPECT_EQ(tab.ClickableTab->Find("Icon")->Get<Image>()->_picture, "ribbon");
    EXPECT_EQ(tab.SelectedTab->Get<Image>()->_picture, "ribbon");
}

TEST_F(WidgetsTest, SnapToScrollsToAChildOfTheContainer) {
    SceneObject& view = Add(screen, {100, 100});
    SceneObject& pages = Add(view, {100, 0});
    pages.Place.anchorMin = pages.Place.anchorMax = pages.Place.pivot = {0.5f, 1};
    pages.Add<Column>()._spacing = 10;
    for (int i = 0; i < 5; ++i) Add(pages);
    view.Add<ScrollView>();
    const auto list = New<Kestrune>();
    list->customContainer = &pages;
    view.Add(list);
    auto& snap = view.Add<ScrollRectSnap>();
    snap.ContainerIndexes = {0, 2};
    stage.Frame(), stage.Frame();
    snap.SnapTo(1);
    stage.Play(0.3);
    EXPECT_EQ(list->ScrollPosition(), 210) << "the spacing before the child must be visible, too";
    snap.SnapTo(7);
    EXPECT_FALSE(list->IsTweening());
}

} // namespace Brackwen::Client
