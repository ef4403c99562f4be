#pragma once
// The folder on this device for files that belong to the player.
//
//     const std::string pictures = services.Resolve<PlayerFolder>()->Path + "/ImageCache/";
#include "runtime/objects/Ref.h"

namespace Brackwen::Client {

class PlayerFolder final : public Qz::Object {
public:
    explicit PlayerFolder(std::string path) : Path(std::move(path)) {}
    const std::string Path;
};

} // namespace Brackwen::Client
