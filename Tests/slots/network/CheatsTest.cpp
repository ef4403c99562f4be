#include "slots/network/CheatAdapterStrategy.h"

#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

// A cheat panel that uses a single object with a label for all of its buttons.
class Panel final : public Object, public ICheatView {
public:
    explicit Panel(SceneObject& object) : _object(object), _field(object.Add<InputField>()) { object.Add<Label>(); }
    void SetCheats(const Dictionary<std::string, Cheat>& cheats, const Words& custom) override {
        Cheats = cheats;
        Custom = custom;
    }
    SceneObject* GetViewCustomCheatObject(std::string_view) const override { return &_object; }
    InputField& CustomCheatInputField() const override { return _field; }
    void ClearCheats() override { Cheats.Clear(); }

    std::string Press(const std::string& button) {
        const Cheat cheat = Cheats.At(button);
        cheat.action(button == "CustomApply" ? _field.Text() : cheat.text);
        return _field.Text();
    }
    Dictionary<std::string, Cheat> Cheats;
    Words Custom;

private:
    SceneObject& _object;
    InputField& _field;
};

TEST(CheatsTest, ButtonsComposeAndSendACheat) {
    ReelMachine machine(R"({"Strategies": {"Cheats": {"Type": "CheatAdapterStrategy",
        "MetaData": {"CheatDefinitions": ["Big win,Win_500", "wrong"]}, "Strategies": {"ReelSetStrategy": "Reels"}}}})");
    machine.Player(); // adds a screen, because text fields need one
    const auto panel = New<Panel>(machine.Add("Panel"));
    machine.Host->Cheats = panel;
    machine.Play(0.3);
    machine.Call("Cheats Init");
    EXPECT_EQ(panel->Custom.size(), 7u);
    EXPECT_EQ(panel->Cheats.Count(), 8);

    EXPECT_EQ(panel->Press("Big win"), "Win_500");
    panel->Press("CustomSymbols");
    EXPECT_EQ(panel->Press("CustomAppend"), "Win_500|WantHaveSymbols");
    panel->Press("CustomSymbolName");
    panel->Press("CustomSymbolName");
    EXPECT_EQ(panel->Press("CustomAppend"), "Win_500|WantHaveSymbols_B");
    panel->Press("CustomApply");
    machine.Play(0.1);
    EXPECT_EQ(machine.Host->Requests.back().BasePath, "test/cheat?cheat=Win_500%7CWantHaveSymbols_B_Any_Any");

    EXPECT_EQ(panel->Press("CustomReset"), "");
    panel->Press("CustomProgressiveSymbols");
    EXPECT_EQ(panel->Press("CustomAppend"), "Progressive_ForceSymbolCount_1");
    machine.Api.DestroyGame();
    EXPECT_EQ(panel->Cheats.Count(), 0);
}

} // namespace
} // namespace ZodaDerira2::Testing
