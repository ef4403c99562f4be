#pragma once
// Desktop notifications. They are visible even while the game's window is hidden.
//
//     if (CanShowNotices()) ShowNotice("Bingo", "Your chest is open");
namespace Qz::Engine {

bool CanShowNotices();                                   // whether there is a desktop session
void ShowNotice(const char* title, const char* message); // may be called from any thread; ignores failures

} // namespace Qz::Engine
