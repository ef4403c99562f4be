#pragma once
// Stores small values permanently in a JSON file.
//
//     Ref<Preferences> preferences = New<Preferences>(folder + "/preferences.json", clock, world.MainThread);
//     Ref<Preferences> credentials = New<Preferences>(folder + "/credentials.json", clock, world.MainThread,
//                                                     FileAccess::OwnerOnly);
//     preferences->SetInt("has_accepted_terms_of_service", 3);
//     int32_t accepted = preferences->GetInt("has_accepted_terms_of_service", -1);
//
// Changes are saved after a second, and when the object is destroyed. Call Save() when the game is paused or quits.
#include "runtime/json/JsonValue.h"
#include "runtime/objects/Ref.h"
#include "runtime/tasks/SynchronizationContext.h"
#include "runtime/time/Clock.h"

namespace Qz::Engine {

enum class FileAccess : uint16_t;

class Preferences : public Object {
public:
    // If the file can't be read, the preferences start empty, so that the player isn't locked out. The unreadable file
    // is renamed, because it may contain the player's account. Nothing is saved until the file can be read or renamed.
    Preferences(std::string path, IClock& clock, SynchronizationContext& mainThread, FileAccess access);
    Preferences(std::string path, IClock& clock, SynchronizationContext& mainThread); // a file that all users can read
    ~Preferences() override;

    bool Has(std::string_view key) const { return _values.Contains(key); }
    // The getters also return the default if the stored value can't be converted to their type.
    int32_t GetInt(std::string_view key, int32_t byDefault = 0) const;
    float GetFloat(std::string_view key, float byDefault = 0) const;
    std::string GetText(std::string_view key, std::string byDefault = {}) const;

    size_t CountBytes(std::string_view prefix) const; // total size of the keys with this prefix and their strings

    void SetInt(std::string_view key, int32_t value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, static_cast<double>(value)); }
    void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
    void Delete(std::string_view key);
    void DeleteAll(std::string_view prefix = {}); // deletes all keys with this prefix

    bool Save(); // saves changes now; a failure is logged, and the next change tries again

private:
    bool TryRead();
    void Set(std::string_view key, JsonValue value);
    void ScheduleSave();

    const std::string _path;
    IClock& _clock;
    SynchronizationContext& _mainThread;
    const FileAccess _access;
    JsonObject _values;
    bool _isRead = false, _hasChanged = false, _isSaveDue = false;
    Timer _save;
};

} // namespace Qz::Engine
