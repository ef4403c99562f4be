#pragma once
// Plays the game by a script: no window, no waiting, and a clock that always begins on the same day.
//
//     ScriptedGame game({.data = InProject("Data"), .player = folder});
//     game.Run("wait 2.5 \n tap UI/NavHUDLayer/NavigationHUD/Foot/Quests \n picture quests.png");
//
//     wait SECONDS
//     await PATH        until there is such an object to be seen, by its path from the world's root
//     tap PATH          what lies above the object takes the tap
//     write PATH TEXT   into a text field, in place of what it has; the line's end is the Enter key
//     back              the device's back button
//     picture FILE      what is on the screen, as PNG
//     read PATH         prints the texts of an object and all below it, a line each
//     owns              prints what the player has: level 2, 35 XP, stamina 5500, gold 20
//     # and a comment
//
// What can't be done raises a FormatException with the line. To find a path, tap one that leads nowhere, such as UI/x:
// the message names what is there.
#include "client/boot/Game.h"
#include "engine/playing/VirtualPlayer.h"

#include <chrono>

namespace Brackwen::Client {

class ScriptedGame final : public VirtualPlayer {
public:
    explicit ScriptedGame(GameSettings settings);

    Game Played;
    // Whether a player online waits for the real clock. His server refuses whoever is ahead of it.
    bool KeepsPaceOnline = false;

    void Run(std::string_view script);

protected:
    SceneObject& Top() const override { return Seen().GetWorld().Root(); }
    Screen& Seen() const override { return Played.Device(); }
    void NextFrame() override;

private:
    void RunLine(const std::string& command, const std::string& argument);
    void Await(const std::string& path);
    void Write(const std::string& field, const std::string& text);
    void Read(const std::string& path) const;
    std::string Belongings() const;

    const std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

} // namespace Brackwen::Client
