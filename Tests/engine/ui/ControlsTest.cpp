#include "engine/testing/Stage.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

#include <cmath>

using namespace Qz;
using namespace Qz::Engine;

namespace {

struct Controls : testing::Test {
    Stage stage;
    Ref<SceneObject> canvas = New<SceneObject>();
    std::string log;

    Controls() {
        canvas->Add(New<Canvas>());
        canvas->SetParent(&stage.Game.Root());
        stage.Shown = canvas;
    }
    Ref<SceneObject> Make(const char* name, SceneObject& parent, Vec2 size, Vec2 position = {}) {
        Ref<SceneObject> made = New<SceneObject>();
        made->Name = name;
        made->Place.size = size;
        made->Place.position = position;
        made->Add(New<Image>());
        made->SetParent(&parent);
        return made;
    }
    template<class T> T& Add(SceneObject& object) { return *dynamic_cast<T*>(object.Add(New<T>())); }
    // Returns a handler that adds "name=value" to the log.
    template<class T> Core::WeakAction<T> Writes(const char* name) {
        return Core::WeakAction<T>::Unsafe([this, name](const T& value) {
            if constexpr (std::convertible_to<T, std::string>)
                log += name + ("=" + value) + " ";
            else
                log += name + ("=" + std::to_string(std::lround(static_cast<float>(value)))) + " ";
        });
    }
    std::string TakeLog() { return std::exchange(log, ""); }
};

} // namespace

TEST_F(Controls, ButtonsIgnoreTapsWhileTheyOrTheirGroupAreDisabled) {
    const auto object = Make("Buy", *canvas, {100, 100});
    Button& button = Add<Button>(*object);
    CanvasGroup& group = Add<CanvasGroup>(*canvas);
    button.Clicked.Add(Core::WeakAction<>::Unsafe([this] { log += "bought "; }));
    stage.Press("Buy");
    EXPECT_LT(button.ShownScale(), 1);
    stage.Release();
    stage.Play(0.2);
    EXPECT_EQ(TakeLog(), "bought ");
    EXPECT_EQ(button.ShownScale(), 1);

    group.Interactable = false;
    stage.Tap("Buy");
    stage.Play(0.2);
    EXPECT_EQ(TakeLog(), "");
    EXPECT_LT(object->Get<Image>()->Tint.r, 0.7f);
    group.Interactable = true, button.Interactable = false;
    stage.Tap("Buy");
    EXPECT_EQ(TakeLog(), "");
}

TEST_F(Controls, TurningAToggleOnTurnsOffTheOthers) {
    ToggleGroup& group = Add<ToggleGroup>(*canvas);
    Toggle* toggles[2];
    for (int i = 0; i < 2; ++i) {
        const auto object = Make(i ? "b" : "a", *canvas, {100, 100}, {200.0f * static_cast<float>(i), 0});
        toggles[i] = &Add<Toggle>(*object);
        toggles[i]->_mark = Make("Mark", *object, {10, 10}).Get();
        toggles[i]->Join(&group);
        toggles[i]->Changed.Add(Writes<bool>(i ? "b" : "a"));
    }
    toggles[0]->SetSilently(true);
    EXPECT_EQ(TakeLog(), "");
    stage.Tap("b");
    EXPECT_EQ(TakeLog(), "a=0 b=1 ");
    EXPECT_FALSE(stage.Find("a/Mark").IsActive());
    EXPECT_TRUE(stage.Find("b/Mark").IsActive());
    stage.Tap("a"), stage.Tap("b");
    EXPECT_EQ(TakeLog(), "b=0 a=1 a=0 b=1 ") << "quick players can switch back immediately";
    stage.Tap("b"); // no effect: one toggle has to stay on
    EXPECT_EQ(group.SelectedToggle(), toggles[1]);
    group._mayBeNone = true;
    stage.Play(0.3), stage.Tap("b"), stage.Tap("b"); // the second touch doesn't count
    EXPECT_EQ(TakeLog(), "b=0 ");
    EXPECT_EQ(group.SelectedToggle(), nullptr);
}

TEST_F(Controls, ASliderFollowsTheFinger) {
    const auto bar = Make("Bar", *canvas, {200, 40});
    Slider& slider = Add<Slider>(*bar);
    slider._most = 10, slider._isWhole = true;
    slider._handle = Make("Knob", *bar, {20, 20}).Get();
    slider.Changed.Add(Writes<float>("x"));
    stage.Press("Bar");
    stage.Drag({42, 0}, 0.01);
    stage.Drag({400, 0}, 0.01);
    stage.Release();
    EXPECT_EQ(TakeLog(), "x=5 x=7 x=10 ");
    EXPECT_EQ(slider._handle->Place.anchorMin.x, 1);
    slider.Set(-3);
    slider.SetSilently(4);
    EXPECT_EQ(TakeLog(), "x=0 ");
    EXPECT_TRUE(slider.OnMove({1, 0})) << "the right arrow key must move the slider";
    EXPECT_FALSE(slider.OnMove({0, 1})) << "the slider must ignore the up arrow key";
    EXPECT_EQ(TakeLog(), "x=5 ");
}

TEST_F(Controls, DraggingAListScrollsItWithoutClickingButtons) {
    const auto object = Make("List", *canvas, {300, 400});
    ScrollView& view = Add<ScrollView>(*object);
    const auto content = Make("Items", *object, {300, 2000});
    const auto item = Make("Item", *content, {100, 100});
    Button& button = Add<Button>(*item);
    button.Clicked.Add(Core::WeakAction<>::Unsafe([this] { log += "clicked "; }));
    view._content = content.Get();
    view._horizontal = false;
    view.SetNormalized({0, 0.5f});
    stage.Frame();
    EXPECT_NEAR(view.Normalized().y, 0.5f, 1e-3f);

    stage.Press("List/Items/Item");
    stage.Drag({30, 150}, 0.05);
    const float dragged = content->Place.position.y;
    EXPECT_NEAR(dragged, 150, 1);
    EXPECT_EQ(content->Place.position.x, 0);
    stage.Release();
    EXPECT_EQ(TakeLog(), "");
    stage.Play(1);
    EXPECT_GT(content->Place.position.y, dragged + 100); // the list keeps moving
    stage.Play(20);
    EXPECT_EQ(view.Velocity, Vec2{});

    view.SetNormalized({0, 0});
    stage.Press("List");
    stage.Drag({0, 300}, 0.3);
    EXPECT_GT(content->Place.position.y, 830); // beyond the end of the list
    stage.Release();
    stage.Play(2);
    EXPECT_NEAR(content->Place.position.y, 800, 0.01f); // back at the end of the list

    view.SetNormalized({0, 0.5f});
    const float start = content->Place.position.y;
    stage.Press("List");
    stage.Drag({0, 60}, 0.6);
    EXPECT_NEAR(content->Place.position.y, start + 26, 1) << "a slow drag begins later, but without a jump";
    stage.Release();

    Pointer& input = stage.Device->Input;
    for (const int32_t moves : {0, 1}) { // a slow phone shows no frame, or just one, during the whole movement
        view.SetNormalized({0, 0.5f});
        const float before = content->Place.position.y;
        input.Press(0, {360, 640});
        if (moves == 1) stage.Frame(0.1);
        input.Move(0, {360, 440}), input.Release(0, {360, 440});
        for (int frame = 0; frame < 4; ++frame) stage.Frame(0.1);
        EXPECT_LT(content->Place.position.y, before - 400) << moves;
    }

    stage.Press("List");
    stage.Drag({0, 100}, 0.1);
    stage.Play(0.5);
    input.Move(0, {360, 746}), input.Release(0, {360, 746}), stage.Frame();
    const float lifted = content->Place.position.y;
    stage.Play(1);
    EXPECT_NEAR(content->Place.position.y, lifted, 3)
        << "a finger that rolls while it is lifted must not move the list";

    stage.Press("List", 1);
    stage.Drag({0, 60}, 0.1, 1);
    const float held = content->Place.position.y;
    stage.Press("List");
    stage.Drag({0, 200}, 0.1);
    EXPECT_GT(content->Place.position.y, held + 150) << "a thumb that rests on the list doesn't hold it";
    stage.Release();
    stage.Drag({0, 1}, 0.01, 1);
    stage.Play(5);
    const float left = content->Place.position.y;
    EXPECT_GT(left, held + 400) << "nor does it stop the movement after the drag";
    stage.Drag({0, -100}, 0.1, 1);
    EXPECT_NEAR(content->Place.position.y, left - 100, 1) << "and moves it again after the other finger";
}

TEST_F(Controls, TheWheelScrollsInItsDirection) {
    const auto object = Make("List", *canvas, {300, 300});
    ScrollView& view = Add<ScrollView>(*object);
    view._content = Make("Items", *object, {900, 900}).Get();
    stage.Frame();
    const auto expect = [&](Vec2 turn, Vec2 seen) {
        view.SetNormalized({0.5f, 0.5f});
        PointerEvent event{.scroll = turn};
        view.OnScroll(event);
        EXPECT_NEAR(view.Normalized().x, seen.x, 1e-3f);
        EXPECT_NEAR(view.Normalized().y, seen.y, 1e-3f);
    };
    expect({1, 0}, {0.6f, 0.5f});
    expect({0, 1}, {0.5f, 0.6f});
    view._vertical = false; // a horizontal list scrolls to the right when the wheel turns down
    expect({0, -1}, {0.6f, 0});
    expect({1, 0}, {0.6f, 0});
}

TEST_F(Controls, PagesTurnOneByOne) {
    const auto object = Make("Pages", *canvas, {300, 200});
    ScrollView& view = Add<ScrollView>(*object);
    const auto content = Make("Row", *object, {0, 200});
    Add<Row>(*content);
    Add<SizeFitter>(*content)._width = Fit::Preferred;
    for (int i = 0; i < 4; ++i) Make("Page", *content, {300, 200});
    view._content = content.Get();
    view._snaps = true;
    view.PageChanged.Add(Writes<int32_t>("page"));
    stage.Play(1);
    stage.Press("Pages");
    stage.Drag({-250, 0}, 0.05); // fast enough to pass three pages
    stage.Release();
    stage.Play(1);
    EXPECT_EQ(TakeLog(), "page=1 ");
    const auto offset = [&] { return std::lround(view.Normalized().x * 900); };
    EXPECT_EQ(offset(), 300);
    PointerEvent wheel{.scroll = {0, -0.3f}};
    for (int step = 0; step < 4; ++step) view.OnScroll(wheel), stage.Frame();
    EXPECT_EQ(TakeLog(), "page=2 ") << "one swipe on a touchpad must turn one page";
    view.GoToPage(9, true);
    EXPECT_EQ(offset(), 900);
    EXPECT_EQ(TakeLog(), "page=3 ");
    for (const size_t gone : {2, 3}) content->Children()[gone]->SetActive(false);
    stage.Play(1);
    stage.Press("Pages"), stage.Drag({250, 0}, 0.05), stage.Release();
    EXPECT_EQ(TakeLog(), "page=0 ") << "only two pages are left, so the list must go from the second page to the first";
}

TEST_F(Controls, InputFieldsAcceptTypedText) {
    const auto object = Make("Name", *canvas, {300, 60});
    InputField& field = Add<InputField>(*object);
    const auto text = Make("Text", *object, {280, 60});
    field._label = &Add<Label>(*text);
    field._limit = 5;
    field.Changed.Add(Writes<const std::string&>("text"));
    field.Submitted.Add(Writes<const std::string&>("sent"));
    Pointer& input = stage.Device->Input;
    input.Type("lost"); // ignored, because no field is selected
    stage.Frame();
    stage.Tap("Name");
    EXPECT_TRUE(input.IsTyping());
    input.Type("Zoë<b>");
    stage.Frame();
    EXPECT_EQ(TakeLog(), "text=Zoë<b ");
    EXPECT_EQ(field._label->_text, "Zoë<b");
    for (const Key key : {Key::Backspace, Key::Backspace, Key::Backspace, Key::Home, Key::Delete, Key::Enter})
        input.Press(key);
    stage.Frame();
    EXPECT_EQ(TakeLog(), "text=Zoë< text=Zoë text=Zo text=o sent=o ");
    EXPECT_FALSE(input.IsTyping());

    const auto button = Make("Send", *canvas, {100, 100});
    button->Place.position.y = 200;
    Add<Button>(*button);
    stage.Frame();
    stage.Tap("Name");
    input.Type("k"); // the phone hangs while the player types and taps the button
    input.Press(0, {360, 840}), input.Release(0, {360, 840});
    stage.Frame(1);
    EXPECT_EQ(TakeLog(), "text=ok ");
    EXPECT_FALSE(input.IsTyping());

    field.SetSilently("Bye");
    field.OnText("🍀!");
    EXPECT_EQ(TakeLog(), "text=Bye🍀 ") << "the emoji counts as two, as in the rules for names";
    field.SetSilently("Bye");
    stage.Tap("Name");
    input.Type("🇩"), input.Type("🇪!");
    stage.Frame();
    EXPECT_EQ(TakeLog(), "") << "only half of the flag would fit";
    field.SetSilently("👍🏽");
    field.OnKey(Key::Left);
    field.OnText("a");
    EXPECT_EQ(TakeLog(), "text=a👍🏽 ");

    field._kind = InputKind::Integer;
    field.SetSilently("");
    stage.Tap("Name");
    input.Type("-1x2-3");
    input.Press(Key::Back); // leaves the input field, but not the screen
    stage.Frame();
    EXPECT_EQ(TakeLog(), "text=-123 ");
    EXPECT_FALSE(input.WentDown(Key::Back));
    input.Press(Key::Back);
    stage.Frame();
    EXPECT_TRUE(input.WentDown(Key::Back));
}

TEST_F(Controls, CaretFollowsTheTextAndStaysVisible) {
    const auto object = Make("Name", *canvas, {300, 60});
    InputField& field = Add<InputField>(*object);
    const auto text = Make("Text", *object, {280, 60});
    field._label = &Add<Label>(*text);
    field._caret = Make("Caret", *text, {4, 40}).Get();
    stage.Tap("Name");
    for (const char* words : {"To", "We are at your party, Tom, for a day or two"}) {
        field.SetSilently(words);
        stage.Play(0.1);
        Label& label = *field._label;
        const float end = label.Corner().x - text->Area.min.x + label.Layout().Size().x;
        EXPECT_NEAR(field._caret->Place.position.x, end, 0.01f) << words;
    }
    for (const Key key : {Key::Home, Key::Right, Key::End}) { // the text scrolls, so that the caret stays visible
        field.OnKey(key);
        stage.Play(0.1);
        EXPECT_GE(field._caret->Place.position.x, -0.01f);
        EXPECT_LE(field._caret->Place.position.x, 280.01f);
    }
    field.OnText("  ");
    stage.Play(0.1);
    EXPECT_NEAR(field._caret->Place.position.x, 280, 0.01f);
    field.OnKey(Key::Home);
    stage.Device->Input.Select(nullptr);
    EXPECT_EQ(field.TextBeforeCaret(), field.Text()) << "the visible end mustn't move at the next click";
    field.SetSilently("We meet at noon");
    stage.Frame();
    stage.Tap("Name"); // in the middle of the text
    EXPECT_EQ(field.TextBeforeCaret(), field.Text()) << "the player continues the text";
    stage.Tap("Name");
    EXPECT_NE(field.TextBeforeCaret(), field.Text());
}

TEST_F(Controls, CaretIsOnTheLeftOfHebrewText) {
    const auto object = Make("Name", *canvas, {300, 60});
    InputField& field = Add<InputField>(*object);
    const auto text = Make("Text", *object, {280, 60});
    field._label = &Add<Label>(*text);
    field._caret = Make("Caret", *text, {4, 40}).Get();
    const std::pair<const char*, const char*> cases[] = {{"שלום", ""}, // a text, and its part to the left of the caret
                                                         {"Hi שלום", "Hi "},
                                                         {"ברוכים הבאים למסיבה שלנו הערב", ""}};
    stage.Tap("Name");
    for (const auto& [words, left] : cases) {
        field.SetSilently(words);
        stage.Play(0.1);
        const float start = field._label->Corner().x - text->Area.min.x, at = field._caret->Place.position.x;
        EXPECT_NEAR(at, start + stage.Files.GetFont("")->Shape(left).width * 32, 0.01f) << words;
        EXPECT_TRUE(at > -0.01f && at < 280.01f) << words;
    }
    field.SetSilently("שלום לכולם Ann B. ");
    stage.Frame();
    EXPECT_LT(field._caret->Place.position.x, field._label->Corner().x - text->Area.min.x);
    for (const std::string words : {"שלום", "Cafe\u0301"}) {
        field.SetSilently(words);
        field.OnKey(Key::Home);
        stage.Frame();
        stage.Tap("Name"); // to the right of the text
        field.OnText("!");
        EXPECT_EQ(field.Text(), words + "!");
    }
}

TEST_F(Controls, ADropdownOpensItsList) {
    const auto object = Make("Level", *canvas, {300, 60});
    const auto list = Make("List", *object, {300, 200}, {0, -130});
    Add<Column>(*list);
    const auto item = Make("Item", *list, {300, 60});
    Add<Button>(*item), Add<Label>(*item);
    const Ref<Dropdown> dropdown = New<Dropdown>();
    dropdown->_label = &Add<Label>(*Make("Chosen", *object, {300, 60}));
    dropdown->_list = list.Get(), dropdown->_item = item.Get();
    dropdown->_options = {"Easy", "Hard"};
    object->Add(dropdown);
    dropdown->Changed.Add(Writes<int32_t>("level"));
    EXPECT_EQ(dropdown->_label->_text, "Easy");
    stage.Tap("Level");
    EXPECT_TRUE(dropdown->IsOpen());
    stage.Frame();
    const Ref<SceneObject> hard = list->Children()[2];
    hard->Name = "Hard";
    EXPECT_EQ(hard->Get<Label>()->_text, "Hard");
    stage.Tap("Level/List/Hard");
    EXPECT_EQ(TakeLog(), "level=1 ");
    EXPECT_EQ(dropdown->_label->_text, "Hard");
    EXPECT_FALSE(dropdown->IsOpen());
    EXPECT_EQ(list->Children().size(), 1u);
}
