#pragma once
// The folder for the player's files on this device.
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
