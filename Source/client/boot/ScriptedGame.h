#pragma once
// Runs the game from a script, without a window. The simulated clock doesn't wait for real time, and starts on a fixed
// date by default.
//
//     ScriptedGame game({.data = InProject("Data"), .player = folder});
//     game.Run("wait 2.5 \n tap UI/NavHUDLayer/NavigationHUD/Foot/Quests \n picture quests.png");
//
//     wait SECONDS
//     await PATH        waits until the object is visible; paths start at the root of the world
//     tap PATH          taps the object, or whatever covers it
//     write PATH TEXT   replaces the text of an input field and presses Enter
//     back              presses the device's back button
//     picture FILE      saves a screenshot as PNG
//     read PATH         prints the texts of an object and its descendants, one per line
//     owns              prints the player's progress and resources: level 2, 35 XP, stamina 5500, gold 20
//     # comment
//
// If a command fails, Run() throws a FormatException that contains the line number. To find a path, tap a path that
// doesn't exist, such as UI/x. The error message lists the existing objects.
#include "client/boot/Game.h"
#include "engine/playing/VirtualPlayer.h"

#include <chrono>

namespace Brackwen::Client {

class ScriptedGame final : public VirtualPlayer {
public:
    explicit ScriptedGame(GameSettings settings, DateTime start = DateTime({2026, 1, 5}, DateTimeKind::Utc));

    Game Played;
    // Limits an online game to real time, because the server rejects players whose clocks are ahead.
    bool KeepsPaceOnline = false;

    void Run(std::string_view script);

protected:
    SceneObject& Top() const override { return CurrentScreen().GetWorld().Root(); }
    Screen& CurrentScreen() const override { return Played.Device(); }
    void NextFrame() override;

private:
    void RunLine(const std::string& command, const std::string& argument);
    void Await(const std::string& path);
    void Write(const std::string& field, const std::string& text);
    void Read(const std::string& path) const;
    std::string DescribePlayer() const;

    const std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

} // namespace Brackwen::Client
