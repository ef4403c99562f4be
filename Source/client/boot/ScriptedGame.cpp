#include "client/boot/ScriptedGame.h"

#include "engine/render/PixelFiles.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "game/MetaSimulation.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "simulation/ISimulationProvider.h"

#include <iostream>
#include <sstream>
#include <thread>

namespace Brackwen::Client {

// Enables cheats, because scripts are only meant for developers and testers.
static GameSettings ForTesters(GameSettings settings) {
    settings.isForTesters = true;
    return settings;
}

ScriptedGame::ScriptedGame(GameSettings settings, DateTime start)
    : VirtualPlayer(start), Played(Clock, ForTesters(std::move(settings))) {
    Frame();
}

void ScriptedGame::NextFrame() {
    Played.Frame();
    while (Played.HasBackgroundWork()) std::this_thread::yield();
    const auto mode = Played.Services().Resolve<EnginePrefsDrivenConfig>()->ConnectionMode;
    if (KeepsPaceOnline && mode == SessionConnectionMode::Online)
        std::this_thread::sleep_until(_start + std::chrono::duration<double>(Clock.Elapsed().TotalSeconds()));
}

void ScriptedGame::Run(std::string_view script) {
    std::istringstream lines{std::string(script)};
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        const std::string text(Trim(line));
        if (text.empty() || text.starts_with('#')) continue;
        const size_t space = std::min(text.find(' '), text.size());
        try {
            RunLine(text.substr(0, space), std::string(Trim(text.substr(space))));
        } catch (const std::exception& failure) {
            throw FormatException("Line " + std::to_string(number) + ", " + text + ": " + failure.what());
        }
    }
}

void ScriptedGame::RunLine(const std::string& command, const std::string& argument) {
    if (command == "wait") {
        const auto seconds = TryParse<double>(argument);
        if (!seconds) throw ArgumentException("\"wait\" needs a number of seconds, such as 2.5.");
        Play(*seconds);
    } else if (command == "await") {
        Await(argument);
    } else if (command == "tap") {
        Tap(argument);
    } else if (command == "write") {
        const size_t space = std::min(argument.find(' '), argument.size());
        Write(argument.substr(0, space), std::string(Trim(argument.substr(space))));
    } else if (command == "back") {
        CurrentScreen().Input.Press(Key::Back);
        Frame();
    } else if (command == "picture") {
        WritePng(argument, Picture());
    } else if (command == "read") {
        Read(argument);
    } else if (command == "owns") {
        std::cout << DescribePlayer() << std::endl;
    } else {
        throw ArgumentException("There is no such command.");
    }
}

void ScriptedGame::Await(const std::string& path) {
    const TimeSpan end = Clock.Elapsed() + TimeSpan::FromMinutes(5);
    const auto isSeen = [&] {
        const SceneObject* object = Top().Find(path);
        return object && object->IsActive();
    };
    while (!isSeen() && Clock.Elapsed() < end) Frame();
    if (!Find(path).IsActive()) throw InvalidOperationException("It has been hidden for five minutes.");
}

void ScriptedGame::Read(const std::string& path) const {
    for (const Engine::Label* label : Find(path).GetAllBelow<Engine::Label>(Engine::Among::Active))
        if (!label->_text.empty()) std::cout << label->_text << std::endl;
}

void ScriptedGame::Write(const std::string& field, const std::string& text) {
    Tap(field);
    Get<Engine::InputField>(field).SetSilently("");
    CurrentScreen().Input.Type(text);
    CurrentScreen().Input.Press(Key::Enter);
    Frame();
}

std::string ScriptedGame::DescribePlayer() const {
    const auto sim = Played.Services().Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
    if (!sim) throw InvalidOperationException("The player isn't signed in yet.");
    std::string all = Format("level {0}, {1} XP", sim->Player()->Level(), sim->Player()->XP());
    for (const auto& [id, resource] : *sim->Resources())
        if (resource->Current() != 0) all += Format(", {0} {1}", resource->GetName(), resource->Current());
    return all;
}

} // namespace Brackwen::Client
