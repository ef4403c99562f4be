#pragma once
// A slot machine whose balls stay on the reels during respins. Its configuration and art are in the folder `respins`.
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "slots/SlotStage.h"

namespace ZodaDerira2::Testing {

class RespinMachine final : public SlotStage {
public:
    static constexpr const char* cReels =
        R"("ReelsBySymbolIndex": [[0, 1, 2], [1, 2, 3], [2, 3, 0], [3, 0, 1], [0, 1, 2]])";

    RespinMachine()
        : SlotStage(TextOf("machine.json"), [](SlotStage& stage) {
              const auto art = JsonValue::Parse(TextOf("art.json")).As<JsonObject>();
              for (const auto& [path, object] : art)
                  stage.Screens.Provide("Bundles/_zidor/" + path, [text = object.ToJson()] { return text; });
              stage.Host->Replies.Add(
                  "respins/state",
                  std::string(R"({"CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5],
                  "SymbolsAtIndexPosition": ["cherry", "lemon", "plum", "bell", "BALL"],
                  "WinCelebrationThresholds": {"Entries": [{"Max": 9999999, "Level": "SMALL"}]}, )") +
                      cReels + "}");
          }) {
        Player().Play(1);
    }
    static std::string Reply(int32_t won, const std::string& hold) {
        return Format(R"({{{0}, "TotalWin": {1}, "Hold": {{{2}}}}})", cReels, won, hold);
    }

private:
    static std::string TextOf(const std::string& path) {
        return ReadTextFile(InProject("Tests/slots/bonus/respins/" + path));
    }
};

} // namespace ZodaDerira2::Testing
