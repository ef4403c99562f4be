// A dialog with data, buttons and a message box over it, as players use one.
#include "client/ui/UIFixture.h"
#include "engine/ui/Label.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

class RowModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<RowModel>& type);
    RowModel(int32_t id, const Ref<IUIActionRegistry>& registry)
        : Name("Row " + std::to_string(id)), Id(id, registry) {}
    Own<StringModel> Name;
    Own<IdActionHandlingModel> Id;
};
MODELS(RowModel, NamedModelCollection, Name, Id)

class ProofDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<ProofDataProvider>& type) {
        type.Base<BrackwenDataProviderBase>();
        type.Constructor<>();
        type.Field("Total", &ProofDataProvider::Total);
        type.Field("Rows", &ProofDataProvider::Rows);
        type.Field("_registry", &ProofDataProvider::_registry).Mark(Injected{});
    }
    void Initialize(const Ref<IIntent>&) override {
        for (const int32_t id : {41, 42}) Rows->Add(New<RowModel>(id, _registry));
        _registry->AddActionListener("pick", WeakDelegate(this, &ProofDataProvider::OnPick));
    }
    void OnPick(const std::string&, const Value& param) { Total->Set(Total->Value() + param.As<IntParam>().Value); }

    Own<IntModel> Total;
    Own<ArrayModel> Rows;

private:
    Ref<IUIActionRegistry> _registry;
};

struct ProofTest : UIFixture {
    int32_t Open(const char* panel = "Proof") {
        return ui->StackPanelManager->ActivatePanel(panel, UILayerId::LocalPopupLayer,
                                                    {{&TypeOf<ProofDataProvider>(), nullptr}});
    }
    const std::string& Text(const char* path) {
        return stage.Get<Label>("LocalPopupLayer/Proof/" + std::string(path))._text;
    }
    std::vector<std::string> Shown(UILayerId id = UILayerId::LocalPopupLayer) {
        std::vector<std::string> names;
        for (const auto& child : Layer(id).Children()) names.push_back(child->Name);
        return names;
    }
};

} // namespace

TEST_F(ProofTest, OpensOverItsShade) {
    EXPECT_EQ(Open(), 0);
    const auto& group = stage.Get<CanvasGroup>("LocalPopupLayer/Proof");
    EXPECT_THAT(Shown(), ElementsAre("Scrim", "Proof"));
    EXPECT_EQ(group.Alpha, 0);
    stage.Frame(); // at its end the dialog begins to appear
    EXPECT_EQ(group.Alpha, 0);
    stage.Play(0.12);
    EXPECT_GT(group.Alpha, 0);
    EXPECT_FALSE(group.Interactable);
    stage.Play(0.13);
    EXPECT_EQ(group.Alpha, 1);
    EXPECT_TRUE(group.Interactable);
}

TEST_F(ProofTest, ButtonsActOnTheModelsOfTheirRow) {
    Open();
    stage.Play(0.3);
    EXPECT_EQ(Text("Row1/Name"), "Row 42");
    stage.Press("LocalPopupLayer/Proof/Row1/Pick");
    stage.Release();
    EXPECT_EQ(Text("Total"), "42") << "in the frame of the tap";
    stage.Tap("LocalPopupLayer/Proof/Row1/Pick");
    EXPECT_EQ(Text("Total"), "42") << "20 ms later it is still locked";
    stage.Play(0.03);
    stage.Tap("LocalPopupLayer/Proof/Row1/Pick");
    EXPECT_EQ(Text("Total"), "84");
}

TEST_F(ProofTest, TheBackButtonClosesTheNewestAndThenAsksToLeave) {
    int yes = 0, quit = 0;
    ui->Quit = [&] { ++quit; };
    struct Opener final : Object {
        void OnMore(const std::string&, const Value&) { open(); }
        std::function<void()> open;
    };
    const auto opener = New<Opener>();
    opener->open = [&] {
        ui->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "More?", "There is more to come.",
                                                         true, StackInsertPosition::Active,
                                                         {{.ButtonText = "Yes", .ButtonCallback = [&] { ++yes; }}});
    };
    ui->UIActionRegistry->AddActionListener("more", WeakDelegate(opener, &Opener::OnMore));
    Open();
    stage.Play(0.3);
    stage.Tap("LocalPopupLayer/Proof/More");
    stage.Play(0.3);
    EXPECT_THAT(Shown(UILayerId::GlobalPopupLayer), ElementsAre("Scrim", "GenericMessageBox"));

    PressBack();
    stage.Play(0.3);
    EXPECT_THAT(Shown(UILayerId::GlobalPopupLayer), ElementsAre());
    EXPECT_EQ(yes, 0);
    EXPECT_THAT(Shown(), ElementsAre("Scrim", "Proof"));

    PressBack(); // the dialog doesn't want it
    stage.Play(0.3);
    EXPECT_EQ(stage.Get<Label>("GlobalPopupLayer/GenericMessageBox/Card/Title/Text")._text, "Leave?");
    stage.Tap("GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    EXPECT_EQ(quit, 1);
}

TEST_F(ProofTest, WhatWasPushedAsideComesBackAnew) {
    Open();
    stage.Play(0.3);
    stage.Tap("LocalPopupLayer/Proof/Row0/Pick");
    EXPECT_EQ(Text("Total"), "41");
    const Handle<SceneObject> first = &stage.Find("LocalPopupLayer/Proof");
    const int32_t other = ui->StackPanelManager->ActivatePanel("GenericMessageBox", UILayerId::LocalPopupLayer);
    stage.Play(0.6);
    EXPECT_THAT(Shown(), ElementsAre("Scrim", "GenericMessageBox"));
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive(0));

    ui->StackPanelManager->DeactivatePanel(UILayerId::LocalPopupLayer, other);
    stage.Play(0.6);
    EXPECT_FALSE(first);
    EXPECT_EQ(Text("Total"), "0");
}

TEST_F(ProofTest, WhatIsClosingStaysAwayWhenAnotherOpens) {
    const int32_t proof = Open();
    stage.Play(0.3);
    ui->StackPanelManager->DeactivatePanel(UILayerId::LocalPopupLayer, proof);
    stage.Play(0.05);
    const int32_t other = ui->StackPanelManager->ActivatePanel("GenericMessageBox", UILayerId::LocalPopupLayer, {},
                                                               StackInsertPosition::SwapTo);
    stage.Play(0.6);
    EXPECT_THAT(Shown(), ElementsAre("Scrim", "GenericMessageBox"));
    ui->StackPanelManager->DeactivatePanel(UILayerId::LocalPopupLayer, other);
    stage.Play(0.6);
    EXPECT_THAT(Shown(), ElementsAre());
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
}

} // namespace Brackwen::Client
