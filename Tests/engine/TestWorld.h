#pragma once
// A world whose clock is advanced by the test, and a temporary folder.
#include "engine/frame/World.h"

#include <filesystem>
#include <fstream>

namespace Qz::Engine::Testing {

struct TestWorld {
    ManualClock clock;
    World world{clock};

    // Advances the world by `seconds`, in frames of 10 ms.
    void Play(double seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 100 + 0.5); ++i) {
            clock.Advance(TimeSpan::FromMilliseconds(10));
            world.Frame(nullptr, nullptr);
        }
    }
    void Frame() { Play(0.01); }
    SceneObject& Add(const char* name, SceneObject* parent = nullptr) {
        const Ref<SceneObject> made = New<SceneObject>();
        made->Name = name;
        made->SetParent(parent ? parent : &world.Root());
        return *made;
    }
};

// A temporary folder, removed at the end of the test.
class TestFolder {
public:
    TestFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "qz_engine_XXXXXX").string();
        path = std::string(::mkdtemp(name.data())) + '/';
    }
    ~TestFolder() { std::filesystem::remove_all(path); }
    TestFolder(const TestFolder&) = delete;

    void Write(const std::string& name, std::string_view text) const {
        std::filesystem::create_directories(std::filesystem::path(path + name).parent_path());
        std::ofstream(path + name) << text;
    }

    std::string path;
};

} // namespace Qz::Engine::Testing
