#pragma once
// A single sound, loaded by Assets and played by a Mixer.
//
//     if (const Ref<Sound> sound = assets.TrySound("machines/mine/Stop")) voice = mixer->Play(sound->File);
#include "runtime/objects/Ref.h"

#include <memory>
#include <string>
#include <vector>

namespace Qz::Engine {

using SoundFile = std::shared_ptr<const std::vector<uint8_t>>; // the encoded file's content
template<class Bytes> SoundFile ToSoundFile(const Bytes& content) {
    return std::make_shared<std::vector<uint8_t>>(content.begin(), content.end());
}

struct Sound final : Object {
    Sound(std::string name, SoundFile file) : Name(std::move(name)), File(std::move(file)) {}

    const std::string Name; // file name without folders and extension
    const SoundFile File;
};

} // namespace Qz::Engine
