#include "screens/ui/effects/FlyoffManager.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

static constexpr double cMinSpawnInterval = 0.4; // seconds between messages with the same origin

void FlyoffManager::Describe(DescriptionOf<FlyoffManager>& type) {
    type.Base<Component>().Implements<IFlyoffs>();
    type.Constructor<>();
    type.Injects(&FlyoffManager::_assetLoader);
}
void FlyoffSource::Describe(DescriptionOf<FlyoffSource>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_sourceId", &FlyoffSource::_sourceId);
    type.Field("_instant", &FlyoffSource::_instant);
    type.Field("_trackPosition", &FlyoffSource::_trackPosition);
    type.Injects(&FlyoffSource::_actionRegistry).InjectsIfThere(&FlyoffSource::_flyoffs);
}

GenericFlyoff* FlyoffManager::GetFlyoff(const std::string& templateName) {
    const std::string& name = templateName.empty() ? cDefaultFlyoff : templateName;
    auto& pool = _pools[name];
    while (!pool.empty()) {
        GenericFlyoff* flyoff = pool.back().Get();
        pool.pop_back();
        if (flyoff) return flyoff;
    }
    return CreateFlyoff(name);
}

GenericFlyoff* FlyoffManager::CreateFlyoff(const std::string& name) {
    const Ref<SceneObject> model = _assetLoader->Load<SceneObject>(name);
    if (!model || !model->Get<GenericFlyoff>()) {
        QzLogger::LogWarning("FlyoffManager", "Flyoff prefab {0} of type {1} not found!", name, "GenericFlyoff");
        return nullptr;
    }
    const Ref<SceneObject> made = model->Instantiate(&Owner());
    made->Name = name;
    made->SetActive(false);
    auto* flyoff = made->Get<GenericFlyoff>();
    flyoff->Manager = this;
    flyoff->OnDisabled.Add(WeakDelegate(this, &FlyoffManager::AddFlyoffToPool));
    return flyoff;
}

void FlyoffManager::PreloadPools(const std::vector<std::string>& names, int32_t count) {
    for (const std::string& name : names)
        while (std::ssize(_pools[name]) < count) {
            GenericFlyoff* made = CreateFlyoff(name);
            if (!made) break;
            AddFlyoffToPool(*made);
        }
}

void FlyoffManager::QueueFlyoff(GenericFlyoff& flyoff) {
    const SceneObject* origin = flyoff.Origin().Get();
    auto queue = std::ranges::find(_queues, origin, [](const Queue& q) { return q.origin.Get(); });
    if (queue == _queues.end()) queue = _queues.insert(queue, Queue{flyoff.Origin()});
    if (std::ranges::find(queue->waiting, &flyoff, [](const auto& f) { return f.Get(); }) == queue->waiting.end())
        queue->waiting.emplace_back(&flyoff);
}

void FlyoffManager::Update() {
    _now += GetWorld().RealFrameSeconds();
    for (size_t i = 0; i < _queues.size(); ++i) {
        Queue& queue = _queues[i];
        if (queue.waiting.empty() || _now < queue.nextShow) continue;
        const Handle<GenericFlyoff> next = queue.waiting.front();
        queue.waiting.pop_front();
        queue.nextShow = _now + cMinSpawnInterval;
        if (!next) continue;
        if (next->HasLostOrigin())
            AddFlyoffToPool(*next);
        else
            next->Dispatch();
    }
    std::erase_if(_queues, [&](const Queue& queue) { return queue.waiting.empty() && _now >= queue.nextShow; });
}

void FlyoffManager::FlyFrom(const SceneObject& origin, const FlyoffData& data, bool isInstant) {
    GenericFlyoff* flyoff = GetFlyoff(data.TemplateName);
    if (!flyoff) return;
    flyoff->Set(data);
    flyoff->Init(origin, true, isInstant);
}

void FlyoffManager::FlyFrom(Vec3 worldPosition, const FlyoffData& data, bool isInstant) {
    GenericFlyoff* flyoff = GetFlyoff(data.TemplateName);
    if (!flyoff) return;
    flyoff->Set(data);
    flyoff->Init(worldPosition, nullptr, false, isInstant);
}

void FlyoffSource::Created() { _actions.On(_actionRegistry, "trigger_flyoff", this, &FlyoffSource::OnTriggerFlyoff); }
void FlyoffSource::OnTriggerFlyoff(const TriggerFlyoffParam& param) {
    if (!_flyoffs) return;
    const auto& request = param;
    if (request.SourceId != _sourceId || request.Data.IsEmpty()) return;
    GenericFlyoff* flyoff = _flyoffs->GetFlyoff(request.Data.TemplateName);
    if (!flyoff) return;
    flyoff->Set(request.Data);
    if (_trackPosition)
        flyoff->Init(Owner().WorldPosition(), nullptr, false, _instant);
    else
        flyoff->Init(Owner(), true, _instant);
}

} // namespace Brackwen::Client
