#pragma once
// One of the game's slot machines, as it is shipped. Its host gives the same answer to each spin.
//
//     ShippedMachine fruit("brisvanechips", "[[1, 4, 8], …]", R"("TotalWin": 1000, "PLW": [3, 1000, 31])");
//     fruit.Spin();
//     fruit.Play(6);
//
// `reels` has the numbers of the symbols on each reel, from top to bottom. `fault` is a text in the machine's
// configurations, and a wrong text that replaces it.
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
    static std::string Reply(const std::string& reels, const std::string& members); // the reply to a spin

    void Spin() { Api.DispatchEvent(CoreEvents::CHANGE_STATE, std::string("OnSpin")); }
};

} // namespace ZodaDerira2::Testing
