// Runs all of the game's services on this machine, for testing online play.
//
//     qz_service FOLDER                          stores its data in FOLDER and prints each request
//     cd FOLDER && bingo --player PLAYERS/A      starts a game that uses the services, with its own player
//     tail -F FOLDER/service/statistics.txt      shows the analytics events of these games and their server
//     cd FOLDER && loyalty_demo loyalty.json     opens the loyalty store without the game
#include "core/logging/QzLogger.h"
#include "core/logging/SystemConsoleLogger.h"
#include "runtime/time/SystemClock.h"
#include "service/LocalServices.h"
#include "session/GameContent.h"

#include <fcntl.h>
#include <filesystem>
#include <iostream>
#include <sys/file.h>

using namespace Brackwen;

// Locks the folder until the process ends, because two services would overwrite each other's data.
static void LockFolder(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    std::error_code ignored; // not all file systems support permissions
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, ignored); // protects the players' tokens
    const int lock = ::open((folder / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock >= 0 && ::flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        throw InvalidOperationException("The services in " + folder.string() + " are running already.");
}

int main(int count, char** arguments) {
    if (count != 2 || arguments[1][0] == '-') {
        std::cerr << "qz_service FOLDER\n";
        return 1;
    }
    try {
        QzLogger::DefaultLogger = New<Utils::SystemConsoleLogger>(LoggingLevel::Warning, true);
        const std::filesystem::path folder = std::filesystem::absolute(arguments[1]);
        LockFolder(folder / "service");
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        Client::RegisterStoredTypes(Client::StreamingAssets(program / "installed"));
        SystemClock clock;
        Client::Testing::LocalServices services(clock, folder / "service", program / "installed");
        services.OnAnswered = [](const std::string& path, const std::string& reason) {
            std::cout << path << (reason.empty() ? "" : ": " + reason) << std::endl;
        };
        services.WriteData(folder / "Data");
        std::cout << "cd " << folder << " && " << (program / "bingo") << " --player ANN" << std::endl;
        for (;; std::this_thread::sleep_for(std::chrono::milliseconds(10))) services.Backend().Rooms().Frame();
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << "\n";
        return 1;
    }
}
