#pragma once
// A single sound, as Assets returns it and a Mixer plays it.
//
//     if (const Ref<Sound> sound = assets.TrySound("machines/mine/Stop")) voice = mixer->Play(sound->File);
#include "runtime/objects/Ref.h"

#include <memory>
#include <string>
#include <vector>

namespace Qz::Engine {

using SoundFile = std::shared_ptr<const std::vector<uint8_t>>; // as it is on the disk
template<class Bytes> SoundFile ToSoundFile(const Bytes& content) {
    return std::make_shared<std::vector<uint8_t>>(content.begin(), content.end());
}

struct Sound final : Object {
    Sound(std::string name, SoundFile file) : Name(std::move(name)), File(std::move(file)) {}

    const std::string Name; // without folders and ending
    const SoundFile File;
};

} // namespace Qz::Engine
