#include "engine/audio/SoundBank.h"

#include "engine/templates/FieldReader.h"
#include "runtime/io/Files.h"

#include <filesystem>

namespace Qz::Engine {

static constexpr const char* cEvents = "events";

QZ_RECORD(SoundEvent::Pair, key, value)
QZ_RECORD(SoundEvent, sounds, group, byState, isLooped, volume, volumeParameter, fade, stops, sets)

SoundBank::SoundBank(const std::string& name, const std::vector<std::string>& folders, const LooseFiles& files) {
    if (folders.empty() && files.empty()) throw IOException("There are no sounds " + name + ".");
    for (const std::string& folder : folders) {
        std::error_code failure;
        for (const auto& entry : std::filesystem::directory_iterator(folder, failure))
            if (entry.path().extension() == ".ogg") Add(entry.path().stem(), ToSoundFile(ReadBinaryFile(entry.path())));
        if (failure) throw IOException(folder + " can't be read: " + failure.message() + ".");
        if (const std::string path = folder + '/' + cEvents + ".json"; FileExists(path))
            AddEvents(path, ReadTextFile(path));
    }
    for (const auto& [file, content] : files)
        if (file != cEvents) Add(file, ToSoundFile(content));
    if (const auto events = files.find(cEvents); events != files.end()) AddEvents(name, events->second);
}

void SoundBank::Add(const std::string& name, SoundFile file) {
    _sounds[name] = std::move(file);
    _events[name].sounds = {name};
}

void SoundBank::AddEvents(const std::string& place, std::string_view text) {
    try {
        const JsonValue events = JsonValue::Parse(text);
        FieldReader reader;
        for (const auto& [name, fields] : events.As<JsonObject>())
            At(name, [&] { reader.Read(&(_events[name] = {}), StorageOf<SoundEvent>::cStorage, fields); });
    } catch (const Exception& e) {
        throw FormatException(place + ": " + MessageWithPlace(e), std::current_exception());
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
