#pragma once
// The chips of a win. They burst in the middle of the screen, and those of a larger win then fly to the player's
// counter. At the end, the player gets the win.
//
//     const Handle<SceneObject> chips = ShowChips(game, claim, ChipsOf("HUGE"));
//     while (chips) co_await NextFrame();
//     GetWorld().Destroy(*chips);                  // ends the show early; the player still gets the win
#include "slots/model/CurrencyClaimer.h"

namespace ZodaDerira2 {

struct ChipEffect {
    std::string bundle; // the bundle with the template; empty: the one that all machines share
    std::string path;   // the template's path in the bundle; empty: shows nothing
    float seconds = 0;
    std::string sound;
};

struct WinChips {
    ChipEffect explosion;
    ChipEffect doober; // the chips that fly to the player's counter; they remove themselves
    Vec3 offset;       // how far the explosion is from the middle
};
WinChips ChipsOf(std::string_view level); // "SMALL", "MEDIUM", "HUGE" or "EPIC"; empty for others

// Returns the object that shows the chips. It is destroyed when the show is over.
Handle<SceneObject> ShowChips(SlotGame& game, const Ref<ShownClaim>& claim, const WinChips& chips);

} // namespace ZodaDerira2
