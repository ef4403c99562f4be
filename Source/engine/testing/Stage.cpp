#include "engine/testing/Stage.h"

#include "engine/device/Files.h"
#include "engine/ui/Types.h"

namespace Qz::Engine {

Stage::Stage(const std::string& screen, const Settings& settings)
    : Files(InProject("Data")), Screens(InProject(settings.screens) + "/"),
      Animations(InProject("Data/animations"), Screens.Fields), Game(Clock), Device(New<Screen>(Files, settings.size)) {
    Screens.Fields.SetLoader<Engine::Picture>([this](const std::string& name) { return Files.TryPicture(name); });
    static const bool isRegistered = (RegisterUITypes(), RegisterAnimationTypes(), true);
    static_cast<void>(isRegistered);
    Game.Root().Add(Device);
    Shown = screen.empty() ? RefTo(&Game.Root()) : Screens.Get(screen).Instantiate(&Game.Root());
    Frame();
}

bool Stage::LooksLike(const std::string& name) {
    return Engine::LooksLike(InProject("Tests/pictures/" + name + ".png"), Picture());
}

} // namespace Qz::Engine
