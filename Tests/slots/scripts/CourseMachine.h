#pragma once
// A slot machine controlled by the Lua script in the folder `course`. The player spins and picks a chest, and the
// machine celebrates the win.
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "slots/SlotStage.h"

namespace ZodaDerira2::Testing {

class CourseMachine final : public SlotStage {
public:
    static constexpr const char* cReels =
        R"("ReelsBySymbolIndex": [[0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2]])";

    explicit CourseMachine(const std::string& moreScript = "")
        : SlotStage(TextOf("machine.json"), [&](SlotStage& s) {
              s.Host->Files.Add("test/course.lua", TextOf("course.lua") + moreScript);
              s.Host->Templates.Add("test/Prefabs/Machine",
                                    RefTo(const_cast<SceneObject*>(
                                        &s.Screens.Get("Bundles/_zidor/_games/brisvanechips/Prefabs/Machine"))));
              s.Host->Templates.Add("test/Chest", s.ReadTemplate(R"({"name": "Chest", "place": {"size": [190, 190]},
            "components": [{"type": "BaseButton"}, {"type": "Image", "_picture": "quests/chest_big"}],
            "children": [{"name": "Prize", "components": [{"type": "Label", "_size": 56, "_style": {"outline": 5}}]}]})"));
              s.Host->Replies.Add(
                  "state", std::string(R"({"CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5],
            "SymbolsAtIndexPosition": ["cherry", "lemon", "plum"], )") +
                               cReels + "}");
              s.Host->Replies.Add("spin", std::string(R"({"TotalWin": 100, )") + cReels + "}");
          }) {}

private:
    static std::string TextOf(const std::string& file) {
        return ReadTextFile(InProject("Tests/slots/scripts/course/" + file));
    }
};

} // namespace ZodaDerira2::Testing
