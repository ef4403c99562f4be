// The game.
//
//     bingo                    in a window
//     bingo --script FILE      plays a script, without a window: client/boot/ScriptedGame.h lists the commands
//     bingo --size 720x1600    the size of the window (by default, as high as possible), or of a script's pictures
//     bingo --player FOLDER    stores the player's progress and settings there; by default, scripts use a new player
//     bingo tolvanebingo://coupon/WELCOME        follows a link, which the desktop passes when it starts the game
#include "client/boot/ScriptedGame.h"
#include "client/login/LoginInstaller.h"
#include "engine/audio/Mixer.h"
#include "engine/device/Files.h"
#include "features/links/OutsideLinks.h"
#include "runtime/io/Files.h"
#include "runtime/time/SystemClock.h"
#include "screens/ui/root/UIManager.h"

#include <fcntl.h>
#include <filesystem>
#include <iostream>
#include <sys/file.h>

using namespace Brackwen;
using namespace Brackwen::Client;

namespace {

struct Options {
    std::string script, player, size, link;
};

Options ReadOptions(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        if (name.find("://") != std::string::npos) {
            options.link = name;
            continue;
        }
        std::string* value = name == "--script"   ? &options.script
                             : name == "--player" ? &options.player
                             : name == "--size"   ? &options.size
                                                  : nullptr;
        if (!value || ++i == count)
            throw ArgumentException("bingo [--script FILE] [--player FOLDER] [--size WIDTHxHEIGHT] [LINK]");
        *value = arguments[i];
    }
    return options;
}

std::string PlayersOwnFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/bingo";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/bingo";
}

// If the game is started in a folder with Data of its own, it uses that. Services write such a folder for the games
// that connect to them.
std::string GameData() {
    const auto own = std::filesystem::absolute("Data");
    return std::filesystem::exists(own / "config.json") ? own.string() : Engine::InProject("Data");
}

// More than thirty frames a second would only drain a phone's battery, and so would frames that nobody sees. But
// loading takes a step in each frame, so with fewer frames the player would wait longer.
void WaitForNextFrame(const IClock& clock, TimeSpan started, bool isPaused, bool isLoading) {
    const int perSecond = isPaused ? 20 : isLoading ? 120 : 30;
    const TimeSpan left = started + TimeSpan::FromSeconds(1.0 / perSecond) - clock.Elapsed();
    if (left > TimeSpan::Zero) std::this_thread::sleep_for(std::chrono::duration<double>(left.TotalSeconds()));
}

// Returns false if a game is using the folder already: two games at the same time would overwrite each other's
// progress. The folder is free again when the process ends.
bool TakeFolder(const std::string& folder) {
    std::error_code ignored; // the game itself tells the player if it can't save anything there
    std::filesystem::create_directories(folder, ignored);
    const int lock = ::open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    return lock < 0 || ::flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

// The desktop starts the program for each link, and whenever the player opens it. If the game is running already, the
// new process writes its link (or an empty string) to a file in the game's folder, and the running game comes to the
// front.
std::string LinkFile(const std::string& folder) { return folder + "/link"; }
void HandOver(const std::string& link, const std::string& folder) {
    Engine::WriteFileWhole(LinkFile(folder), link, Engine::FileAccess::OwnerOnly);
    std::cerr << "The game is running already.\n";
}
void TakeOver(LaunchLink& link, const std::string& folder, Window& window) {
    const std::string file = LinkFile(folder);
    if (!FileExists(file)) return;
    std::string url;
    try {
        url = ReadTextFile(file);
    } catch (const IOException&) {
        return; // the next frame tries again
    }
    // If the file can't be removed, its link isn't followed: otherwise each frame would follow it again.
    std::error_code ignored;
    if (!std::filesystem::remove(file, ignored)) return;
    if (!url.empty()) link.Url = url;
    window.ComeToFront();
}

// If a frame takes longer than this, the device has slept. Devices don't report that.
constexpr TimeSpan cSleep = TimeSpan::FromSeconds(30);

void PlayInWindow(GameSettings settings, LaunchLink& link) {
    if (!TakeFolder(settings.player)) return HandOver(link.Url, settings.player);
    settings.sound = Engine::MixerOutput::Speakers;
    SystemClock clock;
    Window window("Bingo", static_cast<int>(settings.size.x), static_cast<int>(settings.size.y));
    std::optional<Batch> batch(std::in_place);
    Game game(clock, settings);
    bool hasFocus = true, isPaused = false;
    TimeSpan started = clock.Elapsed();
    while (!game.HasQuit() && window.Poll(game.Device().Input)) {
        const TimeSpan before = std::exchange(started, clock.Elapsed());
        Screen& screen = game.Device();
        if (window.Size() != screen.Size) screen.SetSize(window.Size());
        screen.Orientation = window.Orientation();
        window.StayAwake(screen.StaysAwake && !window.IsMinimized());
        if (window.HasFocus() != hasFocus) game.Client().OnFocusChanged(hasFocus = !hasFocus);
        if (window.IsMinimized() != isPaused)
            game.Client().OnPauseChanged(isPaused = !isPaused);
        else if (!isPaused && started - before > cSleep)
            game.Client().OnWokenUp(before);
        if (window.TakeLackOfMemory()) game.Client().OnLowMemory();
        if (window.TakeLossOfGraphics()) batch.emplace();
        screen.Output.batch = isPaused ? nullptr : &*batch; // nobody sees what would be drawn
        if (!isPaused) window.Clear();
        TakeOver(link, settings.player, window);
        game.Frame();
        if (!isPaused) window.Show();
        const bool isLoading = game.Services().Resolve<UIManager>()->LoadingScreenIsActive();
        WaitForNextFrame(clock, started, isPaused, isLoading);
    }
}

// A folder for a player who only exists during the script.
struct PassingPlayer {
    PassingPlayer() {
        if (!::mkdtemp(folder.data())) throw IOException(folder + " can't be created.");
    }
    ~PassingPlayer() { std::filesystem::remove_all(folder); }
    std::string folder = std::filesystem::temp_directory_path() / "bingo_XXXXXX";
};

void PlayScript(const std::string& script, GameSettings settings, bool isNewPlayer) {
    std::optional<PassingPlayer> passing;
    if (isNewPlayer) settings.player = passing.emplace().folder;
    if (!TakeFolder(settings.player)) throw InvalidOperationException("The game is running already.");
    ScriptedGame game(settings);
    game.KeepsPaceOnline = true;
    game.Run(ReadTextFile(script));
}

} // namespace

int main(int count, char** arguments) {
    try {
        Options options = ReadOptions(count, arguments);
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        // If another program opens a link, it may start the game in any folder. Data in that folder mustn't be used:
        // the game could sign in at a stranger's address, with the player's own token.
        if (count == 2 && !options.link.empty()) std::filesystem::current_path(program);
        const auto link = New<LaunchLink>(options.link); // it is followed once, however often the game restarts
        GameSettings settings{.data = GameData(),
                              .installed = program / "installed",
                              .player = options.player.empty() ? PlayersOwnFolder() : options.player,
                              .install = [link](Container& services) {
                                  InstallLogin(services);
                                  services.AddInstance(link);
                              }};
        if (options.size.empty()) options.size = options.script.empty() ? "1440x2560" : "720x1280";
        if (std::sscanf(options.size.c_str(), "%fx%f", &settings.size.x, &settings.size.y) != 2)
            throw ArgumentException(options.size + " isn't a size such as 720x1280.");
        if (options.script.empty())
            PlayInWindow(settings, *link);
        else
            PlayScript(options.script, settings, options.player.empty());
        return 0;
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << "\n";
        return 1;
    }
}
