#include "engine/device/Preferences.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Files.h"
#include "engine/device/KeptFiles.h"

namespace Qz::Engine {

Preferences::Preferences(std::string path, IClock& clock, SynchronizationContext& mainThread, FileAccess access)
    : _path(std::move(path)), _clock(clock), _mainThread(mainThread), _access(access) {
    TryRead();
}

Preferences::Preferences(std::string path, IClock& clock, SynchronizationContext& mainThread)
    : Preferences(std::move(path), clock, mainThread, FileAccess::Everyone) {}

Preferences::~Preferences() { Save(); }

int32_t Preferences::GetInt(std::string_view key, int32_t byDefault) const {
    return Json::GetValue<int32_t>(_values, key, byDefault);
}
float Preferences::GetFloat(std::string_view key, float byDefault) const {
    return Json::GetValue<float>(_values, key, byDefault);
}
std::string Preferences::GetText(std::string_view key, std::string byDefault) const {
    return Json::GetValue<std::string>(_values, key, std::move(byDefault));
}

size_t Preferences::CountBytes(std::string_view prefix) const {
    size_t length = 0;
    for (const auto& [key, value] : _values)
        if (key.starts_with(prefix))
            length += key.size() + (value.Is<std::string>() ? value.As<std::string>().size() : 0);
    return length;
}

void Preferences::Set(std::string_view key, JsonValue value) {
    if (_values[key] == value) return;
    _values.Set(key, std::move(value));
    ScheduleSave();
}

void Preferences::Delete(std::string_view key) {
    if (_values.Remove(key)) ScheduleSave();
}

void Preferences::DeleteAll(std::string_view prefix) {
    JsonObject kept;
    for (const auto& [key, value] : _values)
        if (!key.starts_with(prefix)) kept.Set(key, value);
    _values = std::move(kept);
    ScheduleSave();
}

// The clock may call back on another thread, so the save is posted to the main thread.
void Preferences::ScheduleSave() {
    _hasChanged = true;
    if (std::exchange(_isSaveDue, true)) return;
    _save = _clock.CallAt(_clock.Elapsed() + TimeSpan::FromSeconds(1), [self = WeakTo(this), &main = _mainThread] {
        main.Post([self] {
            if (const Ref<Preferences> preferences = self.Lock()) preferences->Save();
        });
    });
}

// If the file only becomes readable later, its values override those that were set in the meantime, because they may
// include the player's account.
bool Preferences::TryRead() {
    try {
        const JsonObject stored = ReadObject(_path).value_or(JsonObject());
        for (const auto& [key, value] : stored) _values.Set(key, value);
        _isRead = true;
    } catch (const UnwritableFileException&) { // already logged
    }
    return _isRead;
}

bool Preferences::Save() {
    _isSaveDue = false;
    _save.Cancel();
    if (!_hasChanged) return true;
    if (!_isRead && !TryRead()) return false;
    try {
        WriteFileWhole(_path, JsonValue(_values).ToJson(true), _access);
        _hasChanged = false;
    } catch (const Exception& e) {
        Core::QzLogger::LogError("Preferences", "{0}", e.Message());
    }
    return !_hasChanged;
}

} // namespace Qz::Engine
