#include "slots/ShippedMachine.h"

#include "engine/audio/AudioEvents.h"
#include "engine/audio/Mixer.h"
#include "runtime/io/Files.h"

namespace ZodaDerira2::Testing {

namespace {

constexpr const char *
    cFruits =
       R"(["cherry", "lemon", "plum", "bell", "bar", "seven", "crown", "star", "clover", "horseshoe", "jackpot_small", "jackpot_large"])",
   *cMinerals = R"(["stone", "lamp", "gem", "pickaxe", "cart", "vein"])";

std::string ReadWithFault(const ShippedMachine::Fault& fault, const std::string& path) {
    std::string text = ReadTextFile(InProject("Data/Bundles/_zidor/" + path));
    const size_t at = fault.first.empty() ? text.npos : text.find(fault.first);
    return at == text.npos ? text : text.replace(at, fault.first.size(), fault.second);
}

} // namespace

std::string ShippedMachine::Reply(const std::string& reels, const std::string& members) {
    return R"({"ReelsBySymbolIndex": )" + reels + ", " + members + "}";
}

ShippedMachine::ShippedMachine(const std::string& id, const std::string& reels, const std::string& spin,
                               const Fault& fault)
    : SlotStage(ReadWithFault(fault, "_games/" + id + "/config/" + id + ".json"), [&](SlotStage& prepared) {
          TestHost& host = *prepared.Host;
          const std::string common = "_common/zodaderira2/config/reels5x3.json";
          host.Files.Add(common, ReadWithFault(fault, common));
          const bool isFruit = id == "brisvanechips";
          for (const std::string& art :
               isFruit ? Words{"Machine", "PaytableCard", "OneDiamond", "TwoDiamonds", "ThreeDiamonds"}
                       : Words{"Machine", "PaytableCard"})
              host.Templates.Add(id + "/Prefabs/" + art, RefTo(const_cast<SceneObject*>(&prepared.Screens.Get(
                                                             "Bundles/_zidor/_games/" + id + "/Prefabs/" + art))));
          host.Sounds.Add(id + "/Sounds/Theme", sounds.TrySound("Bundles/_zidor/_games/" + id + "/Sounds/Theme"));
          const std::string shared = "_common/zodaderira2/", others = "_tolvanex/_common/zodaderira2/";
          for (const std::string& sound :
               {shared + "Sounds/Spin", shared + "Sounds/Turn", shared + "Sounds/Stop1", shared + "Sounds/Stop2",
                shared + "Sounds/Stop3", shared + "Sounds/Stop4", shared + "Sounds/Stop5", shared + "Sounds/WinSmall",
                shared + "Sounds/WinHuge", others + "audio/SFX_Explode_BigWin", others + "audio/SFX_Doober_BigWin"})
              host.Sounds.Add(sound, sounds.TrySound("Bundles/_zidor/" + sound));
          host.Replies.Add("state", Reply(reels, R"("CostDescription": {"CostToPlay": 100},
              "ValidPaylineWagers": [1, 2, 5], "WinCelebrationThresholds": {"Entries": [
                  {"Max": 99, "Level": "SMALL"}, {"Max": 999999, "Level": "HUGE"}]},
              "SymbolsAtIndexPosition": )" + std::string(isFruit ? cFruits : cMinerals)));
          host.Replies.Add("spin", Reply(reels, spin));
      }) {
    Game().Audio = New<AudioEvents>(world.MainThread, sounds, New<Mixer>(clock, MixerOutput::None));
    Player().Play(1);
}

} // namespace ZodaDerira2::Testing
