#pragma once
// Plays the game by a script: no window, no waiting, and a clock that begins on the same day unless told otherwise.
//
//     ScriptedGame game({.data = InProject("Data"), .player = folder});
//     game.Run("wait 2.5 \n tap UI/NavHUDLayer/NavigationHUD/Foot/Quests \n picture quests.png");
//
//     wait SECONDS
//     await PATH        until that object is visible; paths start at the world's root
//     tap PATH          if something covers the object, that gets the tap
//     write PATH TEXT   replaces what is in a text field, then presses Enter
//     back              the device's back button
//     picture FILE      what is on the screen, as PNG
//     read PATH         prints the texts of an object and all below it, a line each
//     owns              prints what the player has: level 2, 35 XP, stamina 5500, gold 20
//     # and a comment
//
// A command that can't be done throws a FormatException that names its line. To find a path, tap one that doesn't
// exist, such as UI/x: the message lists what is there.
#include "client/boot/Game.h"
#include "engine/playing/VirtualPlayer.h"

#include <chrono>

namespace Brackwen::Client {

class ScriptedGame final : public VirtualPlayer {
public:
    explicit ScriptedGame(GameSettings settings, DateTime start = DateTime({2026, 1, 5}, DateTimeKind::Utc));

    Game Played;
    // Keeps an online game from running faster than the real clock. The server refuses players who are ahead of it.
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
