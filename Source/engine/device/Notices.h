#pragma once
// Notices that the desktop shows outside of all windows, even while the game's window is hidden.
//
//     if (CanShowNotices()) ShowNotice("Bingo", "Your chest is open");
namespace Qz::Engine {

bool CanShowNotices();                                   // whether there is a desktop that shows notices
void ShowNotice(const char* title, const char* message); // from any thread; failures are ignored

} // namespace Qz::Engine
