#include "client/fixtures/BinderFixture.h"
#include "engine/ui/Label.h"
#include "screens/binding/binders/EffectBinders.h"
#include "screens/binding/controls/HoldControls.h"
#include "screens/binding/controls/InputControls.h"
#include "screens/binding/controls/SmallControls.h"
#include "screens/binding/controls/TapTipTrigger.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

// Records the actions that it receives, and rejects the action "refused".
class RecordingModel final : public ModelBase {
public:
    static void Describe(DescriptionOf<RecordingModel>& type) { type.Base<ModelBase>(); }
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams&) override {
        heard.push_back(actionName);
        return actionName != "refused";
    }
    Log Take() { return std::exchange(heard, {}); }
    Log heard;
};

struct Links final : Object, IDeepLinks {
    void OpenLink(const std::string& uri, const std::vector<std::pair<std::string, std::string>>& params) override {
        opened.push_back(uri + ":" + (params.empty() ? "" : params[0].second));
    }
    Log opened;
};

struct Targets final : Object, ITutorialTargets {
    void AddTarget(const std::string& key, const Ref<DeferredClient::IUXObject>&) override { keys.insert(key); }
    void RemoveTarget(const std::string& key, const Ref<DeferredClient::IUXObject>&) override { keys.erase(key); }
    std::set<std::string> keys;
};

struct ControlsTest : BinderFixture {
    Ref<RecordingModel> model = Model<RecordingModel>("Model");
    SceneObject& element = Child("Element");

    ControlsTest() { element.Add<Image>(); }
    void HoldElement(double seconds) {
        stage.Press("HUDLayer/Element");
        stage.Play(seconds);
        stage.Release();
        stage.Frame();
    }
    template<class T> static void SetModelAction(T& control) {
        control.Result = PressControl::ButtonResult::DataAction;
        control.ActionName = "act";
    }
};

} // namespace

TEST_F(ControlsTest, HoldingAButtonRepeatsItsActionFasterAndFaster) {
    Put<HoldPressControl>(element, "Model", [](auto& c) {
        SetModelAction(c);
        c.AccelerateOverTime = true, c.Acceleration = 0.5f;
    });
    stage.Frame();
    HoldElement(0.175);
    EXPECT_EQ(model->Take().size(), 4u) << "the action must be sent after 0, 0.1, 0.15 and 0.175 seconds";
    stage.Play(0.5);
    EXPECT_THAT(model->Take(), ElementsAre());
    HoldElement(0.05);
    EXPECT_EQ(model->Take().size(), 1u);
}

TEST_F(ControlsTest, LongPressesActOnceAndTapsReachTheButtonBehind) {
    SceneObject& inner = Child("Inner", &element);
    auto& fill = inner.Add<Image>();
    fill._fill = Fill::Radial;
    Put<LongPressControl>(inner, "Model", SetModelAction<LongPressControl>);
    Put<ButtonControl>(element, "Model", [](auto& c) {
        SetModelAction(c);
        c.ActionName = "tap";
    });
    stage.Frame();
    stage.Press("HUDLayer/Element/Inner");
    stage.Play(0.9);
    EXPECT_NEAR(fill._fillAmount, 0.9f, 0.05f);
    stage.Release();
    stage.Frame();
    EXPECT_THAT(model->Take(), ElementsAre("tap"));
    EXPECT_EQ(fill._fillAmount, 0);
    stage.Press("HUDLayer/Element/Inner");
    stage.Play(2.5);
    EXPECT_THAT(model->Take(), ElementsAre("act"));
    stage.Release();
    stage.Frame();
    EXPECT_THAT(model->Take(), ElementsAre()) << "a long press mustn't count as a tap";
}

TEST_F(ControlsTest, AButtonShowsATipIfItsActionIsRefused) {
    const Ref<Listener> tips = New<Listener>();
    ui->UIActionRegistry->AddActionListener("show_tap_tip", WeakDelegate(tips, &Listener::OnAction));
    Put<ButtonControl>(element, "Model", [](auto& c) {
        SetModelAction(c);
        c.ActionName = "refused";
        c.UnSuccessMessage = "Not yet!";
        c.UnSuccessTipSize = {300, 0};
        c.ArrowTipDirection = ButtonControl::ArrowDirection::Down;
    });
    stage.Frame();
    stage.Tap("HUDLayer/Element");
    EXPECT_THAT(tips->Take(), ElementsAre("show_tap_tip:"));
    stage.Frame();
    const SceneObject& tip = stage.Find("TapTipLayer/GenericAutoDisableTapTip");
    EXPECT_EQ(tip.Area.size.x, 300);
    EXPECT_TRUE(tip.Find("Arrow/Down")->IsActive());
    EXPECT_FALSE(tip.Find("Arrow/Up")->IsActive());
}

TEST_F(ControlsTest, ButtonsStepNumbersAndTakeActionNamesFromModels) {
    const auto stake = Model<BoundedNumberModel>("Stake", 0, 5, 4);
    auto& more = Child("More").Add<Button>();
    auto& steps = Put<BoundedNumberButtonControl>(element, "Stake", [&](auto& c) { c.IncrementButton = &more; });
    for (int i = 0; i < 3; ++i) more.Clicked.Invoke();
    EXPECT_EQ(stake->Current->AsInt(), 4)
        << "the button must have no effect until the control is bound in the next frame";
    stage.Frame();
    for (int i = 0; i < 3; ++i) more.Clicked.Invoke();
    EXPECT_EQ(stake->Current->AsInt(), 5);
    stake->Current->SetUntyped(1);
    steps.SetEnabled(false), steps.SetEnabled(true); // must not register the tap handler twice
    more.Clicked.Invoke();
    EXPECT_EQ(stake->Current->AsInt(), 2);

    const auto action = Model<StringModel>("Action", "claim");
    auto& button = Put<ButtonControl>(element, "Model", SetModelAction<ButtonControl>);
    Put<ButtonActionOverrideBinder>(element, "Action", [](auto& b) { b.PrefixID = "shop_"; });
    stage.Frame();
    stage.Tap("HUDLayer/Element");
    EXPECT_THAT(model->Take(), ElementsAre("shop_claim"));
    button.ActionName.clear();
    Put<ControlActionBinder>(element, "Action", [&](auto& b) { b.controlBinding = &button; });
    stage.Frame();
    EXPECT_EQ(button.ActionName, "");
}

TEST_F(ControlsTest, LinksInTextsCanBeOpened) {
    const auto links = New<Links>();
    container->AddInstance<IDeepLinks>(links);
    SceneObject& text = Child("Text");
    text.Place.size = {400, 60};
    text.Add<Label>()._text = "<link=zidor://shop>to the <b>shop</b></link>";
    Put<DeepLinkControl>(text, "");
    stage.Frame();
    stage.Tap("HUDLayer/Text");
    EXPECT_THAT(links->opened, ElementsAre("zidor://shop:to the shop"));
}

TEST_F(ControlsTest, TypedTextReachesTheModel) {
    const auto name = Model<InputModel>("Name", "Ann");
    auto& field = element.Add<InputField>();
    field._label = &Child("Label", &element).Add<Label>();
    Put<InputControl>(element, "Name", [](auto& c) {
        c.ActionName = "Set", c.OnValueChangeActionName = "Changed";
        c.ClearTextOnEndEdit = true;
    });
    const Ref<Listener> keyboard = New<Listener>();
    for (const char* action : {"onscreen_input", "onscreen_input_dismissed"})
        ui->UIActionRegistry->AddActionListener(action, WeakDelegate(keyboard, &Listener::OnAction));
    stage.Frame();
    EXPECT_EQ(field.Text(), "Ann");
    stage.Device->Input.Select(&element);
    stage.Device->Input.Press(Key::End);
    stage.Device->Input.Type("e");
    stage.Frame();
    EXPECT_EQ(name->Value->Value(), "Anne");
    stage.Device->Input.Select(nullptr);
    stage.Play(0.1);
    EXPECT_EQ(field.Text(), "") << "the field must stay empty after it has sent its text";
    EXPECT_THAT(keyboard->Take(), ElementsAre("onscreen_input:", "onscreen_input_dismissed:"));
    ui->UIActionRegistry->TriggerAction("Reset");
    EXPECT_EQ(field.Text(), "Anne");
    stage.Device->Input.Select(&element);
    stage.Device->Input.Press(Key::End);
    for (int32_t letter = 0; letter < 4; ++letter) stage.Device->Input.Press(Key::Backspace);
    stage.Frame();
    EXPECT_EQ(name->Value->Value(), "");
}

TEST_F(ControlsTest, SlidersFollowTheModelWithoutChangingIt) {
    const auto volume = Model<BoundedNumberModel>("Volume", 0.0f, 100.0f, 20.0f);
    auto& slider = element.Add<Slider>();
    auto& control = Put<SliderControl>(element, "Volume", [](auto& c) { c.ActionName = "Set"; });
    stage.Frame();
    EXPECT_EQ(slider.Value(), 20);
    slider.Set(60);
    EXPECT_EQ(volume->Current->AsFloat(), 60);
    volume->Current->SetUntyped(150), volume->Max->SetUntyped(200);
    stage.Play(0.02);
    EXPECT_EQ(slider.Value(), 150);
    control.AnimateToValue = true;
    volume->Current->SetUntyped(50);
    stage.Play(0.1);
    EXPECT_EQ(volume->Current->AsFloat(), 50);
    EXPECT_GT(slider.Value(), 50);
    stage.Play(0.2);
    EXPECT_EQ(slider.Value(), 50);
}

TEST_F(ControlsTest, TogglesAndDropdownsMatchTheirModels) {
    const auto music = Model<ToggleModel>("Music", true);
    const auto language = Model<ChoiceModel>("Language", std::vector<std::string>{"en", "de", "fr"});
    auto& toggle = element.Add<Toggle>();
    auto& dropdown = element.Add<Dropdown>();
    Put<ToggleControl>(element, "Music");
    Put<DropdownBinder>(element, "Language");
    stage.Frame();
    EXPECT_TRUE(toggle.IsOn());
    toggle.Set(false);
    EXPECT_FALSE(music->Value());
    EXPECT_THAT(dropdown._options, ElementsAre("en", "de", "fr"));
    dropdown.Set(2);
    EXPECT_EQ(language->Index(), 2);
    language->SetIndex(1), music->Set(true);
    stage.Frame();
    EXPECT_EQ(dropdown.Value(), 1);
    EXPECT_TRUE(toggle.IsOn());

    std::vector<Handle<Toggle>> tabs;
    for (const char* name : {"A", "B", "C"}) tabs.emplace_back(&Child(name).Add<Toggle>());
    tabs[0]->Owner().SetActive(false);
    const auto tab = Model<IntModel>("Tab", 1);
    Put<ToggleGroupActiveBinder>(element, "Tab", [&](auto& b) { b.ToggleGroup = tabs; });
    stage.Frame();
    EXPECT_TRUE(tabs[2]->IsOn());
    tab->Set(5);
    stage.Frame();
    EXPECT_TRUE(tabs[1]->IsOn());
}

TEST_F(ControlsTest, AToggleThatIsTurnedOnByItsModelTurnsOffItsGroup) {
    const auto first = Model<ToggleModel>("First", true), second = Model<ToggleModel>("Second");
    auto& group = element.Add<ToggleGroup>();
    std::vector<Toggle*> toggles;
    for (const char* name : {"First", "Second"}) {
        SceneObject& object = Child(name);
        toggles.push_back(&object.Add<Toggle>());
        toggles.back()->Join(&group);
        Put<ToggleControl>(object, name);
    }
    stage.Frame();
    second->Set(true);
    stage.Frame();
    EXPECT_FALSE(toggles[0]->IsOn());
    EXPECT_TRUE(toggles[1]->IsOn());
    EXPECT_FALSE(first->Value());
    EXPECT_TRUE(second->Value());
    second->Set(false);
    stage.Frame();
    EXPECT_FALSE(toggles[1]->IsOn());
}

TEST_F(ControlsTest, TipsAppearOnHoldsAndOnTapsWithoutAClickAction) {
    TapTipTrigger& trigger = Put<TapTipTrigger>(element, "Model", [&](auto& c) {
        c.ActionName = "tap_tip_triggered", c._clickActionName = "click";
        c.Target = element.Get<Image>();
    });
    stage.Frame();
    HoldElement(0.2);
    EXPECT_THAT(model->Take(), ElementsAre("click"));
    PointerEvent drag; // dragging the list around the element releases it without a click
    trigger.OnPointerDown(drag), trigger.OnPointerUp(drag);
    EXPECT_THAT(model->Take(), ElementsAre());
    trigger._clickActionName.clear();
    HoldElement(0.2);
    EXPECT_THAT(model->Take(), ElementsAre("tap_tip_triggered", "tap_tip_released"));
    stage.Game.GameTime.TimeScale = 0;
    HoldElement(0.6);
    EXPECT_THAT(model->Take(), ElementsAre("tap_tip_triggered", "tap_tip_released"));
}

TEST_F(ControlsTest, RewardsFlyFromTheirElementOnce) {
    const auto reward = Model<LootVomitModel>("Reward");
    Put<LootVomitSource>(element, "Reward");
    element.Place.position = {100, 0};
    stage.Frame();
    const LogWatch log;
    const auto burst = New<LootVomitData>();
    burst->Quantity = 3;
    reward->Set(burst);
    EXPECT_FALSE(reward->Data());
    EXPECT_THAT(log.Messages(), ElementsAre("TargetId cannot be empty or null"));
    burst->TargetId = "PlayerXP";
    reward->Set(burst);
    reward->Clear(); // the reward must fly even if it is cleared before the next frame
    EXPECT_NEAR(burst->OriginScreenPosition.x, 460, 0.5);

    auto& source = *element.Get<LootVomitSource>();
    source.SetBindingPermitted(false);
    reward->Set(burst);
    element.Place.position = {200, 0};
    stage.Frame();
    source.SetBindingPermitted(true);
    EXPECT_NEAR(burst->OriginScreenPosition.x, 560, 0.5) << "the reward must start at the element's current position";
    burst->TargetTransform = &element;
    source.SetBindingPermitted(false);
    element.Place.position = {100, 0};
    stage.Frame();
    source.SetBindingPermitted(true);
    EXPECT_NEAR(burst->OriginScreenPosition.x, 560, 0.5) << "a reward must fly only once";

    const auto targets = New<Targets>();
    container->AddInstance<ITutorialTargets>(targets);
    const auto key = Model<StringModel>("Key", "a");
    Put<FTUETargetBinder>(element, "Key");
    stage.Frame();
    key->Set("b");
    stage.Frame();
    EXPECT_THAT(targets->keys, ElementsAre("b"));
    element.SetActive(false);
    EXPECT_THAT(targets->keys, ElementsAre());
}

} // namespace Brackwen::Client
