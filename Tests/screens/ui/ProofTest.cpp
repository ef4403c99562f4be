// Tests a dialog with data and buttons, and a message box in front of the dialog.
#include "client/fixtures/UIFixture.h"
#include "engine/ui/Label.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

class RowModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<RowModel>& type);
    RowModel(int32_t id, const Ref<UIActionRegistry>& registry) : Name("Row " + std::to_string(id)), Id(id, registry) {}
    Own<StringModel> Name;
    Own<IdActionHandlingModel> Id;
};
QZ_SCREEN_DATA(RowModel, NamedModelCollection, Name, Id)

class ProofDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<ProofDataProvider>& type) {
        type.Base<BrackwenDataProviderBase>();
        type.Constructor<>();
        type.Field("Total", &ProofDataProvider::Total);
        type.Field("Rows", &ProofDataProvider::Rows);
        type.Injects(&ProofDataProvider::_registry);
    }
    void Initialize(const Ref<IIntent>&) override {
        for (const int32_t id : {41, 42, 43}) Rows->Add(New<RowModel>(id, _registry));
        _registry->AddActionListener("pick", WeakDelegate(this, &ProofDataProvider::OnPick));
    }
    void OnPick(const std::string&, const Value& param) {
        Total->Set(Total->Value() + static_cast<int32_t>(param.As<int64_t>()));
    }

    Own<IntModel> Total;
    Own<ArrayModel> Rows;

private:
    Ref<UIActionRegistry> _registry;
};

struct ProofTest : UIFixture {
    int32_t OpenDialog(const char* panel = "Proof") {
        return ui->StackPanelManager->ActivatePanel(panel, UILayerId::LocalPopupLayer,
                                                    {{&TypeOf<ProofDataProvider>(), nullptr}});
    }
    // Names the rows of the list Row0, Row1 and so on, and returns them. New rows have the name of their template.
    std::vector<SceneObject*> NameRows() {
        std::vector<SceneObject*> rows;
        for (const auto& row : stage.Find("LocalPopupLayer/Proof/Rows").Children()) {
            row->Name = "Row" + std::to_string(rows.size());
            rows.push_back(row.Get());
        }
        return rows;
    }
    const std::string& Text(const char* path) {
        return stage.Get<Label>("LocalPopupLayer/Proof/" + std::string(path))._text;
    }
    std::vector<std::string> ObjectsOnLayer(UILayerId id = UILayerId::LocalPopupLayer) {
        std::vector<std::string> names;
        for (const auto& child : Layer(id).Children()) names.push_back(child->Name);
        return names;
    }
};

} // namespace

TEST_F(ProofTest, FadesInAboveItsScrim) {
    EXPECT_EQ(OpenDialog(), 0);
    const auto& group = stage.Get<CanvasGroup>("LocalPopupLayer/Proof");
    EXPECT_THAT(ObjectsOnLayer(), ElementsAre("Scrim", "Proof"));
    EXPECT_EQ(group.Alpha, 0);
    stage.Frame(); // the dialog starts to fade in at the end of this frame
    EXPECT_EQ(group.Alpha, 0);
    stage.Play(0.12);
    EXPECT_GT(group.Alpha, 0);
    EXPECT_FALSE(group.Interactable);
    stage.Play(0.13);
    EXPECT_EQ(group.Alpha, 1);
    EXPECT_TRUE(group.Interactable);
}

TEST_F(ProofTest, ButtonsPassOnTheIdOfTheirRow) {
    OpenDialog();
    stage.Play(0.3);
    NameRows();
    EXPECT_EQ(Text("Rows/Row1/Name"), "Row 42");
    stage.Press("LocalPopupLayer/Proof/Rows/Row1/Pick");
    stage.Release();
    EXPECT_EQ(Text("Total"), "42") << "the tap must take effect in the same frame";
    stage.Tap("LocalPopupLayer/Proof/Rows/Row1/Pick");
    EXPECT_EQ(Text("Total"), "42") << "the button must ignore a second tap 20 ms later";
    stage.Play(0.03);
    stage.Tap("LocalPopupLayer/Proof/Rows/Row1/Pick");
    EXPECT_EQ(Text("Total"), "84");
}

TEST_F(ProofTest, LabelsUpdateOnceAFrame) {
    OpenDialog();
    stage.Play(0.3);
    const auto provider = ui->DataProvidingService->GetDataProvider<ProofDataProvider>();
    const Ref<Listener> updates = New<Listener>();
    updates->Watch(*provider->Total);
    for (int32_t total = 1; total <= 5; ++total) provider->Total->Set(total);
    EXPECT_EQ(Text("Total"), "0");
    stage.Frame();
    EXPECT_EQ(Text("Total"), "5");
    EXPECT_EQ(updates->heard.size(), 1u);
}

TEST_F(ProofTest, ListsReuseTheObjectsOfRemovedRows) {
    OpenDialog();
    stage.Play(0.3);
    const std::vector<SceneObject*> first = NameRows();
    const auto rows = ui->DataProvidingService->GetDataProvider<ProofDataProvider>()->Rows;
    const auto rowNames = [&] {
        stage.Frame();
        std::vector<std::string> names;
        for (const SceneObject* row : NameRows())
            names.push_back(row->IsActive() ? row->Find("Name")->Get<Label>()->_text : "-");
        return names;
    };
    EXPECT_THAT(rowNames(), ElementsAre("Row 41", "Row 42", "Row 43"));
    rows->RemoveAt(1), rows->RemoveAt(1);
    EXPECT_THAT(rowNames(), ElementsAre("Row 41", "-", "-"));
    rows->Add(New<RowModel>(50, ui->UIActionRegistry));
    EXPECT_THAT(rowNames(), ElementsAre("Row 41", "Row 50", "-"));
    EXPECT_EQ(NameRows(), first);
    stage.Tap("LocalPopupLayer/Proof/Rows/Row1/Pick");
    EXPECT_EQ(Text("Total"), "50");
}

TEST_F(ProofTest, BackButtonClosesTheMessageBoxAndThenAsksToLeave) {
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
    OpenDialog();
    stage.Play(0.3);
    stage.Tap("LocalPopupLayer/Proof/More");
    stage.Play(0.3);
    EXPECT_THAT(ObjectsOnLayer(UILayerId::GlobalPopupLayer), ElementsAre("Scrim", "GenericMessageBox"));

    PressBack();
    stage.Play(0.3);
    EXPECT_THAT(ObjectsOnLayer(UILayerId::GlobalPopupLayer), ElementsAre());
    EXPECT_EQ(yes, 0);
    EXPECT_THAT(ObjectsOnLayer(), ElementsAre("Scrim", "Proof"));

    PressBack(); // the dialog doesn't handle Back, so the game asks whether to leave
    stage.Play(0.3);
    EXPECT_EQ(stage.Get<Label>("GlobalPopupLayer/GenericMessageBox/Card/Title/Text")._text, "Leave?");
    stage.Tap("GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    EXPECT_EQ(quit, 1);
}

TEST_F(ProofTest, DialogsHiddenByAnotherAreCreatedAnewWhenTheyReturn) {
    OpenDialog();
    stage.Play(0.3);
    NameRows();
    stage.Tap("LocalPopupLayer/Proof/Rows/Row0/Pick");
    EXPECT_EQ(Text("Total"), "41");
    const Handle<SceneObject> first = &stage.Find("LocalPopupLayer/Proof");
    const int32_t other = ui->StackPanelManager->ActivatePanel("GenericMessageBox", UILayerId::LocalPopupLayer);
    stage.Play(0.6);
    EXPECT_THAT(ObjectsOnLayer(), ElementsAre("Scrim", "GenericMessageBox"));
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive(0));

    ui->StackPanelManager->DeactivatePanel(UILayerId::LocalPopupLayer, other);
    stage.Play(0.6);
    EXPECT_FALSE(first);
    EXPECT_EQ(Text("Total"), "0");
}

TEST_F(ProofTest, ClosingDialogsDoNotReturnAfterAnotherDialog) {
    const int32_t proof = OpenDialog();
    stage.Play(0.3);
    ui->StackPanelManager->DeactivatePanel(UILayerId::LocalPopupLayer, proof);
    stage.Play(0.05);
    const int32_t other = ui->StackPanelManager->ActivatePanel("GenericMessageBox", UILayerId::LocalPopupLayer, {},
                                                               StackInsertPosition::SwapTo);
    stage.Play(0.6);
    EXPECT_THAT(ObjectsOnLayer(), ElementsAre("Scrim", "GenericMessageBox"));
    ui->StackPanelManager->DeactivatePanel(UILayerId::LocalPopupLayer, other);
    stage.Play(0.6);
    EXPECT_THAT(ObjectsOnLayer(), ElementsAre());
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
}

TEST_F(ProofTest, ListsOfAClosedDialogDontShowTheDataOfTheNextOne) {
    const LogWatch log(Core::LoggingLevel::Error);
    const int32_t closed = OpenDialog();
    stage.Frame();
    const auto rows = ui->DataProvidingService->TryGetModel<ArrayModel>(DataKey{"Rows"});
    rows->Add(New<RowModel>(44, ui->UIActionRegistry));
    ui->StackPanelManager->DeactivatePanel(UILayerId::LocalPopupLayer, closed, true);
    OpenDialog(); // has only three rows
    stage.Frame();
    EXPECT_THAT(log.Messages(), ElementsAre());
}

} // namespace Brackwen::Client
