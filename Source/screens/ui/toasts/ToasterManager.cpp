#include "screens/ui/toasts/ToasterManager.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoMiscellaneous.h"

namespace Brackwen::Client {

void ToasterManager::Describe(DescriptionOf<ToasterManager>& type) {
    type.Base<Object>();
    type.Constructor<>();
    type.InjectsIfThere(&ToasterManager::_protoResolver, &ToasterManager::_metaSimProvider);
}

static auto FindByKey(auto& queue, const Ref<Object>& key) {
    return std::ranges::find_if(queue, [&](const ToasterData& data) { return key && data.key == key; });
}

void ToasterManager::QueueToaster(ToasterData data) {
    if (!AreToastersUnlocked())
        return QzLogger::LogNormal("Toaster", "Ignoring toaster request since we're not out of the FTUE yet");
    const auto waiting = FindByKey(_queue, data.key);
    if (waiting == _queue.end())
        _queue.push_back(std::move(data));
    else
        *waiting = std::move(data); // the new toast takes the old one's place in the queue
}

const ToasterData* ToasterManager::GetQueuedData(const Ref<Object>& key) const {
    const auto found = FindByKey(_queue, key);
    return found == _queue.end() ? nullptr : &*found;
}

void ToasterManager::Drop(const Ref<Object>& key) {
    if (const auto waiting = FindByKey(_queue, key); waiting != _queue.end()) _queue.erase(waiting);
}

void ToasterManager::PauseToasters(const Ref<Object>& owner) {
    ResumeToasters(owner);
    _pausers.push_back(owner);
}

void ToasterManager::ResumeToasters(const Ref<Object>& owner) {
    std::erase_if(_pausers, [&](const WeakRef<Object>& other) { return other.Lock() == owner; });
}

bool ToasterManager::IsPaused() const { return std::ranges::any_of(_pausers, &WeakRef<Object>::IsAlive); }

bool ToasterManager::AreToastersUnlocked() const {
    using namespace Sim::Proto;
    const Ref<MetaSimulation> sim = _metaSimProvider ? _metaSimProvider->Sim() : nullptr;
    const auto misc =
        sim && _protoResolver ? _protoResolver->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc) : nullptr;
    return misc && ProtoMiscellaneous::IsMet(misc->ShowToasters, sim);
}

std::optional<ToasterData> ToasterManager::TakeNext() {
    if (_queue.empty()) return {};
    ToasterData next = std::move(_queue.front());
    _queue.pop_front();
    return next;
}

void ToasterManager::PutBack(ToasterData data) {
    if (!IsToasterQueued(data.key)) _queue.push_front(std::move(data)); // otherwise a newer toast has replaced it
}

} // namespace Brackwen::Client
