#pragma once
// Shows the chips of a win. They burst in the middle of the screen. Chips of larger wins then fly to the player's chip
// counter. At the end, the win is paid to the player.
//
//     const Handle<SceneObject> chips = ShowChips(game, claim, ChipsOf("HUGE"));
//     while (chips) co_await NextFrame();
//     GetWorld().Destroy(*chips);                  // ends the show early; the player still gets the win
#include "slots/model/CurrencyClaimer.h"

namespace ZodaDerira2 {

struct ChipEffect {
    std::string bundle; // bundle of the template; empty: the bundle that all machines share
    std::string path;   // path of the template in the bundle; empty: no effect
    float seconds = 0;
    std::string sound;
};

struct WinChips {
    ChipEffect explosion;
    ChipEffect doober; // chips that fly to the player's counter, and then remove themselves
    Vec3 offset;       // the explosion's offset from the middle of the screen
};
WinChips ChipsOf(std::string_view level); // "SMALL", "MEDIUM", "HUGE" or "EPIC"; no chips for other levels

// Returns the object that shows the chips. The object is destroyed when the show is over.
Handle<SceneObject> ShowChips(SlotGame& game, const Ref<ShownClaim>& claim, const WinChips& chips);

} // namespace ZodaDerira2
