#pragma once
// Notices that the desktop shows beside all windows, also while the game's own is hidden.
//
//     if (CanShowNotices()) ShowNotice("Bingo", "Your chest is open");
namespace Qz::Engine {

bool CanShowNotices();                                   // there is a desktop that may
void ShowNotice(const char* title, const char* message); // from any thread; a failure counts for nothing

} // namespace Qz::Engine
