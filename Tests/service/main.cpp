// All services of the game on this machine, so that its online half can be met.
//
//     qz_service FOLDER                          keeps what it knows there, and says each request in a line
//     cd FOLDER && bingo --player PLAYERS/A      a game that finds it, with a player of its own
//     tail -F FOLDER/service/statistics.txt      what these games record for the statistics
//     cd FOLDER && loyalty_demo loyalty.json     its loyalty store alone
#include "core/logging/QzLogger.h"
#include "core/logging/SystemConsoleLogger.h"
#include "runtime/time/SystemClock.h"
#include "service/LocalServices.h"
#include "session/GameContent.h"

#include <filesystem>
#include <iostream>

using namespace Brackwen;

int main(int count, char** arguments) {
    if (count != 2 || arguments[1][0] == '-') {
        std::cerr << "qz_service FOLDER\n";
        return 1;
    }
    try {
        QzLogger::DefaultLogger = New<Utils::SystemConsoleLogger>(LoggingLevel::Warning, true);
        const std::filesystem::path folder = std::filesystem::absolute(arguments[1]);
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        Client::RegisterStoredTypes(Client::StreamingAssets(program / "installed"));
        SystemClock clock;
        Client::Testing::LocalServices services(clock, folder / "service", program / "installed");
        services.Heard = [](const std::string& path, const std::string& reason) {
            std::cout << path << (reason.empty() ? "" : ": " + reason) << std::endl;
        };
        services.WriteData(folder / "Data");
        std::cout << "cd " << folder.string() << " && " << (program / "bingo").string() << " --player ANN" << std::endl;
        for (;; std::this_thread::sleep_for(std::chrono::milliseconds(10))) services.Backend().Rooms().Frame();
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << "\n";
        return 1;
    }
}
