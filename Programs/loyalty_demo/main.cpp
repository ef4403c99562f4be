// Runs the loyalty store without the game, for testing the loyalty service.
//
//     loyalty_demo SETTINGS.json
//
//     {"serverPath": "https://loyalty.example/api/", "apiKey": "…", "attemptAuth": true,
//      "accessTokenOverride": "…", "additionalHeaders": {"name": "value"}, "additionalParams": {"name": "value"}}
//
// The program stores its files, such as the last access token, next to SETTINGS.json. qz_service creates such a file
// for its own loyalty service.
#include "core/config/Json.h"
#include "engine/animation/AnimationFiles.h"
#include "engine/device/Files.h"
#include "engine/render/Window.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Types.h"
#include "loyalty/Types.h"
#include "loyalty/store/DemoTessorin.h"
#include "loyalty/store/Purchases.h"
#include "runtime/io/Files.h"
#include "runtime/time/SystemClock.h"
#include "runtime/types/Types.h"

#include <filesystem>
#include <iostream>

using namespace Orvenna;

static TessorinSettings ReadSettings(const std::string& path) {
    const JsonValue json = JsonValue::Parse(ReadTextFile(path));
    TessorinSettings settings;
    settings.serverPath = Json::GetValue<std::string>(json, "serverPath");
    settings.apiKey = Json::GetValue<std::string>(json, "apiKey");
    settings.attemptAuth = Json::GetValue<bool>(json, "attemptAuth");
    settings.accessTokenOverride = Json::GetValue<std::string>(json, "accessTokenOverride");
    if (const auto headers = Json::GetValueAsDictionary<std::string>(json, "additionalHeaders"))
        settings.additionalHeaders = *headers;
    if (const auto params = Json::GetValueAsDictionary<std::string>(json, "additionalParams"))
        settings.additionalParams = *params;
    return settings;
}

static void RunStore(TessorinSettings settings, const std::string& folder) {
    RegisterUITypes();
    RegisterAnimationTypes();
    Types::Register(StoreComponents());
    SystemClock clock;
    Window window("Rewards", 720, 1280);
    Batch batch;
    Assets files(InProject("Data"));
    Templates screens(InProject("Data/screens/"));
    const AnimationFiles animations(InProject("Data/animations"), screens.Fields);
    World world(clock);
    const Ref<Screen> screen = New<Screen>(files, window.Size());
    world.Root().Add(screen);

    settings.pictureFolder = folder + "/ImageCache/";
    const Ref<Preferences> preferences = New<Preferences>(folder + "/preferences.json", clock, world.MainThread);
    const Ref<SceneObject> demo = screens.Get("UI/Loyalty/Demo").Instantiate(&world.Root());
    demo->Get<DemoTessorin>()->Use(settings, {.http = New<HttpClient>(),
                                              .credentials = New<Preferences>(folder + "/credentials.json", clock,
                                                                              world.MainThread, FileAccess::OwnerOnly),
                                              .preferences = preferences,
                                              .device = New<DeviceSystem>(Device::ThisOne(), clock),
                                              .purchases = New<Purchases>(preferences),
                                              .clientVersion = "demo",
                                              .deviceId = "demo"});
    while (window.Poll(screen->Input)) {
        if (window.Size() != screen->Size) screen->SetSize(window.Size());
        window.Clear();
        screen->Output.batch = &batch;
        world.Frame(&screen->Input, &screen->Output);
        window.Show();
    }
}

int main(int count, char** arguments) {
    try {
        if (count != 2) throw ArgumentException("loyalty_demo SETTINGS.json");
        const std::filesystem::path settings = std::filesystem::absolute(arguments[1]);
        RunStore(ReadSettings(settings), settings.parent_path());
        return 0;
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << "\n";
        return 1;
    }
}
