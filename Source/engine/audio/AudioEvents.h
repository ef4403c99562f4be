#pragma once
// Sounds by the names of their events. It is silent for now: an event has ended by the next frame.
//
//     Ref<AudioEvents> audio = New<AudioEvents>(world.MainThread);
//     uint32_t ball = audio->Post("Play_ui_new_number", &tray, [](uint32_t playing) { … });   // once it has ended
//     audio->SetParameter("MusicVolume", 0.8f);
//     audio->SetSwitch("music", "lobby");
//
// Who plays something has an id that is never 0 for it. The end is told once, from a later frame, never inside a call.
#include "engine/scene/SceneObject.h"
#include "runtime/tasks/SynchronizationContext.h"

namespace Qz::Engine {

class AudioEvents : public Object {
public:
    using Ended = std::function<void(uint32_t playing)>;

    explicit AudioEvents(SynchronizationContext& mainThread) : _mainThread(mainThread) {}

    // 0, and no call, for an empty name.
    uint32_t Post(std::string_view event, const SceneObject* source = nullptr, Ended ended = nullptr);
    void Stop(uint32_t playing); // nothing if it has ended
    void StopAll();

    // Of the whole game, or of one object's sounds. One without a value of its own has that of the game, or 0 and "".
    void SetParameter(const std::string& name, float value, const SceneObject* source = nullptr);
    float GetParameter(const std::string& name, const SceneObject* source = nullptr) const;
    void SetSwitch(const std::string& group, const std::string& value, const SceneObject* source = nullptr);
    std::string GetSwitch(const std::string& group, const SceneObject* source = nullptr) const;

private:
    struct Playing {
        uint32_t id;
        Ended ended;
    };
    struct Setting {
        std::string name;
        WeakRef<const SceneObject> source;
        Value value;
    };
    void Set(const std::string& name, Value value, const SceneObject* source);
    Value Get(const std::string& name, const SceneObject* source) const;

    SynchronizationContext& _mainThread;
    std::vector<Playing> _playing;
    std::vector<Setting> _settings;
    uint32_t _lastId = 0;
};

} // namespace Qz::Engine
