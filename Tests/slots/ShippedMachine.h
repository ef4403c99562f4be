#pragma once
// A slot machine that is shipped with the game. Its host sends the same reply to every spin.
//
//     ShippedMachine fruit("brisvanechips", "[[1, 4, 8], …]", R"("TotalWin": 1000, "PLW": [3, 1000, 31])");
//     fruit.Spin();
//     fruit.Play(6);
//
// `reels` contains the symbol indexes of each reel, from top to bottom. `fault` contains a text from the machine's
// configuration files, and a faulty text that replaces it.
#include "engine/assets/Assets.h"
#include "engine/device/Files.h"
#include "slots/SlotStage.h"

namespace ZodaDerira2::Testing {

struct ShippedSounds {
    Assets sounds{InProject("Data")};
};

class ShippedMachine final : ShippedSounds, public SlotStage {
public:
    using Fault = std::pair<std::string, std::string>;

    ShippedMachine(const std::string& id, const std::string& reels, const std::string& spin, const Fault& fault = {});
    static std::string Reply(const std::string& reels, const std::string& members); // returns a reply to a spin

    void Spin() { Api.DispatchEvent(CoreEvents::CHANGE_STATE, std::string("OnSpin")); }
};

} // namespace ZodaDerira2::Testing
