#pragma once
// The chips of a win. They burst in the middle of the screen, and those of a larger win then fly to the player's
// counter. At the end, the player gets the win.
//
//     const Handle<SceneObject> chips = ShowChips(game, claim, ChipsOf("HUGE"));
//     while (chips) co_await NextFrame();
//     GetWorld().Destroy(*chips);                  // or earlier: the player gets the claim then
#include "slots/model/CurrencyClaimer.h"

namespace ZodaDerira2 {

struct ChipEffect {
    std::string bundle; // has its template; empty: the bundle of all machines
    std::string path;   // nothing is shown without one
    float seconds = 0;
    std::string sound;
};

struct WinChips {
    ChipEffect explosion;
    ChipEffect doober; // what flies, and removes itself: nothing waits for its end
    Vec3 offset;       // how far the explosion is from the middle
};
WinChips ChipsOf(std::string_view level); // "SMALL", "MEDIUM", "HUGE" or "EPIC"; empty for others

// Returns the object that shows them. It is destroyed when they are done.
Handle<SceneObject> ShowChips(SlotGame& game, const Ref<ShownClaim>& claim, const WinChips& chips);

} // namespace ZodaDerira2
