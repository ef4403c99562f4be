#include "engine/audio/AudioEvents.h"

namespace Qz::Engine {

uint32_t AudioEvents::Post(std::string_view event, const SceneObject*, Ended ended) {
    if (event.empty()) return 0;
    if (++_lastId == 0) ++_lastId;
    const uint32_t id = _lastId;
    _playing.push_back({id, std::move(ended)});
    Stop(id);
    return id;
}

void AudioEvents::Stop(uint32_t playing) {
    const auto found = std::ranges::find(_playing, playing, &Playing::id);
    if (found == _playing.end()) return;
    if (found->ended) _mainThread.Post([ended = std::move(found->ended), playing] { ended(playing); });
    _playing.erase(found);
}

void AudioEvents::StopAll() {
    while (!_playing.empty()) Stop(_playing.front().id);
}

void AudioEvents::SetParameter(const std::string& name, float value, const SceneObject* source) {
    Set(name, value, source);
}
float AudioEvents::GetParameter(const std::string& name, const SceneObject* source) const {
    const Value value = Get(name, source);
    return value.Is<float>() ? value.As<float>() : 0;
}
void AudioEvents::SetSwitch(const std::string& group, const std::string& value, const SceneObject* source) {
    Set(group, value, source);
}
std::string AudioEvents::GetSwitch(const std::string& group, const SceneObject* source) const {
    const Value value = Get(group, source);
    return value.Is<std::string>() ? value.As<std::string>() : std::string();
}

void AudioEvents::Set(const std::string& name, Value value, const SceneObject* source) {
    const WeakRef<const SceneObject> object = WeakTo(source);
    std::erase_if(_settings, [&](const Setting& setting) {
        return (setting.name == name && setting.source == object) ||
               (!setting.source.IsEmpty() && !setting.source.IsAlive());
    });
    _settings.push_back({name, object, std::move(value)});
}

Value AudioEvents::Get(const std::string& name, const SceneObject* source) const {
    for (const WeakRef<const SceneObject>& object : {WeakTo(source), WeakRef<const SceneObject>()})
        for (const Setting& setting : _settings)
            if (setting.name == name && setting.source == object) return setting.value;
    return {};
}

} // namespace Qz::Engine
