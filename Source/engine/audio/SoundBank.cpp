#include "engine/audio/SoundBank.h"

#include "engine/templates/FieldReader.h"
#include "runtime/io/Files.h"

#include <filesystem>

namespace Qz::Engine {

QZ_RECORD(SoundEvent::Pair, key, value)
QZ_RECORD(SoundEvent, sounds, group, byState, isLooped, volume, volumeParameter, fade, stops, sets)

SoundBank::SoundBank(const std::string& folder) {
    std::error_code failure;
    for (const auto& entry : std::filesystem::directory_iterator(folder, failure)) {
        if (entry.path().extension() != ".ogg") continue;
        const std::string name = entry.path().stem();
        _sounds[name] = std::make_shared<std::vector<uint8_t>>(ReadBinaryFile(entry.path()));
        _events[name].sounds = {name};
    }
    if (failure) throw IOException("There are no sounds " + folder + ".");

    const std::string path = folder + "/events.json";
    if (!FileExists(path)) return;
    try {
        const JsonValue events = JsonValue::Parse(ReadTextFile(path));
        FieldReader reader;
        for (const auto& [name, fields] : events.As<JsonObject>())
            At(name, [&] { reader.Read(&(_events[name] = {}), StorageOf<SoundEvent>::cStorage, fields); });
    } catch (const Exception& e) {
        throw FormatException(path + ": " + PlacedMessage(e), std::current_exception());
    }
}

const SoundEvent* SoundBank::FindEvent(const std::string& name) const {
    const auto found = _events.find(name);
    return found == _events.end() ? nullptr : &found->second;
}

SoundFile SoundBank::FindSound(const std::string& name) const {
    const auto found = _sounds.find(name);
    return found == _sounds.end() ? nullptr : found->second;
}

} // namespace Qz::Engine
