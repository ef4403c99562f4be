#include "slots/bonus/FairMachine.h"

#include "engine/device/Files.h"
#include "engine/ui/Label.h"
#include "slots/bonus/JackpotMachine.h"

#include <fstream>

namespace ZodaDerira2::Testing {

static std::string ReadText(const std::string& path) {
    std::ifstream file(InProject(path));
    return {std::istreambuf_iterator<char>(file), {}};
}

FairMachine::FairMachine(const std::function<void(SlotStage&)>& prepare)
    : SlotStage(ReadText("Tests/slots/bonus/fair/machine.json"), [&](SlotStage& stage) {
          const auto art = JsonValue::Parse(ReadText("Tests/slots/bonus/fair/art.json")).As<JsonObject>();
          for (const auto& [path, object] : art)
              stage.Screens.Provide("Bundles/_zidor/" + path, [text = object.ToJson()] { return text; });
          stage.Host->Files.Add(
              "_common/zodaderira2/Config/ClassicProgressivesDisplay.json",
              R"({"ProgressiveGames": [{"ServerGameId": "test", "ProgressiveId": "fair", "ProgressiveType": "Fair"}]})");
          stage.Host->Files.Add("_common/zodaderira2/Config/FairProgressivesType.json", R"({"LevelsToDisplay": [
              {"Level": 1, "BetAnimation": "Mini", "WinContainerPath": "Won"}, {"Level": 2, "BetAnimation": "Grand", "WinContainerPath": "Won"}]})");
          stage.Host->Replies.Add("fair/state", std::string(R"({
              "Common": {"Jackpots3": {"JackpotIDToWinEvents": {"7": {"Balance": 25000}, "8": {"Balance": 1200000}},
                  "GameJackpots": [{"GameId": "fair", "CatsIfMLP": [[{"JackpotID": 7, "MinFullWager": 100, "Level": 1},
                      {"JackpotID": 8, "MinFullWager": 5000, "Level": 2}]]}]}},
              "CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5, 10, 20, 50], "BonusAccumulator": 12000,
              "SymbolsAtIndexPosition": ["cherry", "lemon", "plum", "bell", "clover", "chest"],
              "WinCelebrationThresholds": {"Entries": [{"Max": 4999, "Level": "SMALL"}]},
              "BetBoostTierInfos": [{"Tier": 1, "MinTotalWager": 100, "Description": "None"},
                  {"Tier": 2, "MinTotalWager": 500, "Description": "Boost_Star"}, {"Tier": 3, "MinTotalWager": 1000, "Description": "Boost_Crown"},
                  {"Tier": 4, "MinTotalWager": 5000, "Description": "Boost_Diamond"}], )") +
                                                    cPlainReels + "}");
          stage.Host->Balance = 12000;
          stage.Host->Jackpots = New<MetaModel>();
          for (const char* silent : {"activateL1", "activateL2", "win_announcement", "jackpot_celebration"})
              stage.Host->Sounds.Add(std::string("_tolvanex/_feature/classicprogressives/Prefabs/Dialogs/Meta/"
                                                 "ProgressivePlatform/Audio/SFX_prog_") +
                                         silent,
                                     New<Sound>(silent, nullptr));
          if (prepare) prepare(stage);
      }) {
    SetSpinReply(R"("TotalWin": 0)");
    Player().Play(1);
}

void FairMachine::SetSpinReply(const std::string& members, const std::string& reels) {
    Host->Replies["fair/spin"] = "{" + members + ", " + reels + "}";
}

SceneObject& FairMachine::Find(const std::string& path) { return Player().Find("Panel/GameRoot/Machine/" + path); }

std::string FairMachine::TextAt(const std::string& path) {
    const SceneObject* object = View().Owner().Find("Machine/" + path);
    if (!object) object = View().Owner().Find(path);
    const auto* label = object && object->IsActive() ? object->Get<Label>() : nullptr;
    return label ? label->_text : "";
}

static bool PlayUntil(FairMachine& fair, const std::function<bool()>& isTrue) {
    for (int32_t tenths = 0; tenths < 300 && !isTrue(); ++tenths) fair.Play(0.1);
    return isTrue();
}
bool FairMachine::WaitForText(const std::string& path, const std::string& text) {
    return PlayUntil(*this, [&] { return TextAt(path) == text; });
}
bool FairMachine::WaitForState(const std::string& state) {
    return PlayUntil(*this, [&] { return Game().CurrentState == state; });
}

std::string FairMachine::Bet() { return TextAt("StrategyNode/Betsicle/Panel/Bet"); }

void FairMachine::Tap(const std::string& path) {
    Player().Tap(path);
    Play(0.2);
}

} // namespace ZodaDerira2::Testing
