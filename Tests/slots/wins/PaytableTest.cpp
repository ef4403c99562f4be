#include "slots/wins/PaytableDialogStrategy.h"

#include "engine/device/Files.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/Image.h"
#include "slots/reels/ReelMachine.h"
#include "slots/scripts/ScriptStage.h"
#include "slots/wins/PaytablePaylineDisplay.h"

namespace ZodaDerira2::Testing {
namespace {

TEST(PaytableTest, ShowsThePaylines) {
    ReelMachine machine(R"({"MetaData": {"Paylines": {"Paylines": ["1,1,1", "0,0,0", "2,2,2", "0,1,2", "2,1,0"]}},
        "Strategies": {
            "Lines": {"Type": "PaytablePaylineCards", "Strategies": {"ReelSetStrategy": "Reels"}, "MetaData": {
                      "BundleName": "_common/zodaderira2", "PathName": "Prefabs/Paytable/LineCard",
                      "PaylineLayoutBundleName": "_common/zodaderira2", "PaylineLayoutPathName": "Prefabs/Paytable/Line",
                      "PaylineLayoutColumnsPerPage": 2, "PaylineLayoutRowsPerPage": 2, "PaylineLayoutSquareOffset": 42,
                      "PaylineLayoutInitialPosition": "-180,110,0", "PaylineLayoutYOffset": 190}},
            "Paytable": {"Type": "PaytableDialogStrategy", "Strategies": {"SubStrategies": "Lines"}, "MetaData": {
                         "BundleName": "_common/zodaderira2", "PathName": "Prefabs/Paytable/Dialog",
                         "OpenDialogSoundName": "Open", "SlideToNextPageSoundName": "Next"}}}})");
    machine.Player().Play(0.3);
    machine.Game().Configuration.GameData.NumberOfPaylines = 5;
    int32_t locks = 0;
    machine.Api.RegisterEvent(CoreEvents::LOCK_UI_CONTROLS, [&](const Value&) { ++locks; });
    machine.Api.RegisterEvent(CoreEvents::UNLOCK_UI_CONTROLS, [&](const Value&) { --locks; });
    machine.TakeEvents();
    machine.Call("Paytable ShowPaytable");
    machine.Call("Paytable ShowPaytable"); // doesn't open a second dialog
    machine.Play(1);
    EXPECT_TRUE(LooksLike(InProject("Tests/pictures/paytable.png"), machine.Player().Picture()));
    const auto pictures = machine.Api.Owner().GetAllBelow<Image>(); // scripts find squares by names such as C2R1
    EXPECT_EQ(std::ranges::count(pictures, "C2R1", [](const Image* image) { return image->Owner().Name; }), 5);
    machine.Player().Tap("Panel/GameRoot/Paytable/Body/Right");
    machine.Play(1);
    EXPECT_EQ(machine.TakeEvents(), "soundOpen soundNext ");
    EXPECT_EQ(locks, 1);
    machine.Player().Tap("Panel/GameRoot/Paytable/Body/NP-closeButton");
    machine.Play(1);
    EXPECT_EQ(locks, 0);
    machine.Call("Paytable ShowPaytable");
    machine.Play(1);
    EXPECT_EQ(machine.TakeEvents(), "soundOpen ");
    EXPECT_EQ(locks, 1);

    machine.Call("Paytable ClosePaytable");
    machine.Play(1);
    machine.Call("Paytable ShowPaytable", 0);
    machine.Call("Paytable ClosePaytable"); // while the dialog is loading
    machine.Play(1);
    EXPECT_FALSE(machine.Api.Owner().GetBelow<Dialog>());
}

TEST(PaytableTest, CustomCardsShowThePaylines) {
    ReelMachine machine;
    machine.Play(0.3);
    const auto card =
        machine
            .ReadTemplate(R"({"name": "Card", "components": [{"type": "PaytablePaylines", "startingPayline": 1,
        "paylines": ["Line:PaytablePaylineDisplay"]}], "children": [{"name": "Line",
        "components": [{"type": "PaytablePaylineDisplay", "rowsInPaylines": 3, "columnsInPaylines": 3,
                        "PaylineNumber": "Line/Number:Label", "activeColor": "#ffffff", "inactiveColor": "#000000"}],
        "children": [{"name": "Number", "components": [{"type": "Label", "_text": "Top"}]},
                     {"name": "Rows", "children": [{"name": "Row0", "children": [
                         {"name": "Square0", "components": [{"type": "Image"}]},
                         {"name": "Square1", "components": [{"type": "Image"}]},
                         {"name": "Square2", "components": [{"type": "Image"}]}]}]}]}]})")
            ->Instantiate(&machine.View().Owner());
    machine.Play(0.05);
    const Label& number = *card->Find("Line/Number")->Get<Label>();
    EXPECT_EQ(number._text, "Top") << "the card keeps its text";
    card->Find("Line")->Get<PaytablePaylineDisplay>()->SetPayline(3, {0, 1, 2});
    EXPECT_EQ(number._text, "3");
    std::string lit; // 'x' for each lit square, row by row from the top
    for (const char* row : {"Row2", "Row1", "Row0"})
        for (const auto& square : card->Find("Line/Rows")->Find(row)->Children())
            lit += square->Get<Image>()->_color.r > 0 ? 'x' : '.';
    EXPECT_EQ(lit, "x...x...x");
}

TEST(PaytableTest, ScriptsAreToldWhenThePaytableOpensAndCloses) {
    ScriptStage stage(R"(function Listen()
        Paytable.OnPaytableDialogAction = function(name, isOpen) LogWarning(name .. " " .. tostring(isOpen)) end end)",
                      R"(, "Strategies": {"Paytable": {"Type": "PaytableDialogStrategy",
        "MetaData": {"BundleName": "test", "PathName": "Dialog"}}})");
    stage.Host->Templates.Add("test/Dialog",
                              stage.ReadTemplate(R"({"name": "Dialog", "components": [{"type": "Dialog"}]})"));
    stage.Run("Listen");
    stage.Call("Paytable ShowPaytable");
    stage.Api.Owner().GetBelow<Dialog>()->Close();
    EXPECT_EQ(stage.Take(), "Paytable true\nPaytable false\n");
}

TEST(PaytableTest, AMissingPaytableLeavesTheControlsUnlocked) {
    SlotStage stage(R"({"Stages": {"Entry": {"Strategies": {"Paytable": {"Type": "PaytableDialogStrategy",
        "MetaData": {"BundleName": "test", "PathName": "Nowhere"}}}, "States": {"InitState": {}}}}})");
    stage.Play(0.1);
    int32_t locks = 0;
    stage.Api.RegisterEvent(CoreEvents::LOCK_UI_CONTROLS, [&](const Value&) { ++locks; });
    stage.Api.RegisterEvent(CoreEvents::UNLOCK_UI_CONTROLS, [&](const Value&) { locks -= 10; });
    stage.Call("Paytable ShowPaytable");
    stage.Play(0.1);
    stage.Call("Paytable ShowPaytable"); // second attempt
    stage.Play(0.1);
    EXPECT_EQ(locks, -18); // each attempt has locked the controls once (+1) and unlocked them once (-10)
}

} // namespace
} // namespace ZodaDerira2::Testing
