// The game's executable.
//
//     bingo                    plays in a window
//     bingo --script FILE      runs a script without a window; client/boot/ScriptedGame.h lists the commands
//     bingo --size 720x1600    sets the size of the window (default: full height) or of a script's screenshots
//     bingo --player FOLDER    stores the player's data in FOLDER; by default, each script has a new player
//     bingo tolvanebingo://coupon/WELCOME        opens a link; the desktop runs this command for links
#include "client/boot/ScriptedGame.h"
#include "client/login/LoginInstaller.h"
#include "engine/assets/Picture.h"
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

std::string DefaultPlayerFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/bingo";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/bingo";
}

// Returns the folder "Data" in the working directory if it contains a configuration, or else the game's own data
// folder. qz_service creates such a folder for the games that connect to it.
std::string GameData() {
    const auto own = std::filesystem::absolute("Data");
    return std::filesystem::exists(own / "config.json") ? own.string() : Engine::InProject("Data");
}

// Limits the frame rate to save battery: 30 frames per second, or 20 while the game is minimized. The limit is 120
// while loading, because each frame performs only one loading step.
void WaitForNextFrame(const IClock& clock, TimeSpan started, bool isPaused, bool isLoading) {
    const int perSecond = isPaused ? 20 : isLoading ? 120 : 30;
    const TimeSpan left = started + TimeSpan::FromSeconds(1.0 / perSecond) - clock.Elapsed();
    if (left > TimeSpan::Zero) std::this_thread::sleep_for(std::chrono::duration<double>(left.TotalSeconds()));
}

// Locks the player's folder until the process ends, because two games would overwrite each other's progress. Returns
// false if another game has already locked it.
bool LockFolder(const std::string& folder) {
    std::error_code ignored; // the game itself tells the player if the folder isn't writable
    std::filesystem::create_directories(folder, ignored);
    const int lock = ::open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    return lock < 0 || ::flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

// The desktop starts a new process for each link. If the game is already running, the new process writes the link to a
// file in the player's folder. The running game opens that link and comes to the front. The file is empty if the player
// started the game without a link.
std::string LinkFile(const std::string& folder) { return folder + "/link"; }
void PassLinkToRunningGame(const std::string& link, const std::string& folder) {
    Engine::WriteFileWhole(LinkFile(folder), link, Engine::FileAccess::OwnerOnly);
    std::cerr << "The game is running already.\n";
}
void ReceiveLink(LaunchLink& link, const std::string& folder, Window& window) {
    const std::string file = LinkFile(folder);
    if (!FileExists(file)) return;
    std::string url;
    try {
        url = ReadTextFile(file);
    } catch (const IOException&) {
        return; // retried in the next frame
    }
    // Ignores the link if the file can't be removed. Otherwise, each frame would open it again.
    std::error_code ignored;
    if (!std::filesystem::remove(file, ignored)) return;
    if (!url.empty()) link.Url = url;
    window.ComeToFront();
}

// The shortest gap between two frames that counts as sleep. Devices don't report when they have slept.
constexpr TimeSpan cSleep = TimeSpan::FromSeconds(30);

void PlayInWindow(GameSettings settings, LaunchLink& link) {
    if (!LockFolder(settings.player)) return PassLinkToRunningGame(link.Url, settings.player);
    settings.sound = Engine::MixerOutput::Speakers;
    SystemClock clock;
    Window window("Bingo", static_cast<int>(settings.size.x), static_cast<int>(settings.size.y));
    const std::string icon = std::filesystem::path(settings.installed).replace_filename("bingo.svg");
    if (FileExists(icon)) window.SetIcon(Engine::Picture("icon", icon).Draw(1));
    ThreadPool painters(2); // draw large pictures, so that no frame has to wait for them
    std::optional<Batch> batch(std::in_place, &painters);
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
        if (window.TakeLowMemoryEvent()) game.Client().OnLowMemory();
        if (window.TakeLostGraphicsEvent()) batch.emplace(&painters);
        screen.Output.batch = isPaused ? nullptr : &*batch; // nothing is drawn while the window is minimized
        if (!isPaused) window.Clear();
        ReceiveLink(link, settings.player, window);
        game.Frame();
        if (!isPaused) window.Show();
        // Loading waits for the player while a dialog covers the loading screen, such as "Network Error".
        const Ref<UIManager> ui = game.Services().Resolve<UIManager>();
        const bool hasDialog = ui->StackPanelManager->HasAnyActivePanelAtLayers({{UILayerId::GlobalPopupLayer}});
        WaitForNextFrame(clock, started, isPaused, ui->LoadingScreenIsActive() && !hasDialog);
    }
}

// A temporary folder for a player who only exists while a script runs.
struct TemporaryPlayer {
    TemporaryPlayer() {
        if (!::mkdtemp(folder.data())) throw IOException(folder + " can't be created.");
    }
    ~TemporaryPlayer() { std::filesystem::remove_all(folder); }
    std::string folder = std::filesystem::temp_directory_path() / "bingo_XXXXXX";
};

void PlayScript(const std::string& script, GameSettings settings, bool isNewPlayer) {
    std::optional<TemporaryPlayer> temporary;
    if (isNewPlayer) settings.player = temporary.emplace().folder;
    if (!LockFolder(settings.player)) throw InvalidOperationException("The game is running already.");
    ScriptedGame game(settings);
    game.KeepsPaceOnline = true;
    game.Run(ReadTextFile(script));
}

} // namespace

int main(int count, char** arguments) {
    try {
        Options options = ReadOptions(count, arguments);
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        // If another program opens a link, the working directory can be any folder. A "Data" folder there isn't
        // trustworthy: it could make the game send the player's access token to a stranger's server.
        if (count == 2 && !options.link.empty()) std::filesystem::current_path(program);
        const auto link = New<LaunchLink>(options.link); // shared by all restarts, so that the link is opened only once
        GameSettings settings{.data = GameData(),
                              .installed = program / "installed",
                              .player = options.player.empty() ? DefaultPlayerFolder() : options.player,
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
