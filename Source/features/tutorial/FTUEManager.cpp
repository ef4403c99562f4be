#include "features/tutorial/FTUEManager.h"

#include "core/dataflow/IExecutable.h"
#include "core/logging/QzLogger.h"
#include "features/tutorial/TutorialEvents.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/root/EventSystemManager.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

using DeferredClient::IUXObject;

namespace {

class InputLock final : public Object {};

} // namespace

static SceneObject* ObjectOf(const Ref<Object>& found) {
    if (const auto ux = found.As<IUXObject>()) return ux->SceneObject().As<SceneObject>().Get();
    if (const auto component = found.As<Component>()) return component->IsDestroyed() ? nullptr : &component->Owner();
    const auto object = found.As<SceneObject>();
    return object && !object->IsDestroyed() ? object.Get() : nullptr;
}

FTUEManager::FTUEManager(const Ref<Container>& services)
    : _services(services), _inputLock(New<InputLock>()), _lastStartedStepTime(services->Resolve<IClock>()->Elapsed()) {
    services->Resolve<DeferredClient::IFrameUpdateRegistry>()->RegisterForUpdate(RefTo(this));
}

void FTUEManager::PlaySound(const std::string& sound) const {
    if (!sound.empty()) Get<QzAudioManager>()->PostEvent(sound);
}

Task<> FTUEManager::Run(Effects effects, Context context) {
    std::exception_ptr failure;
    try {
        co_await Core::ExecuteAllSerial(std::move(effects), context, true);
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure) co_return;
    QzLogger::LogError("FTUE", "The step {0} has failed: {1}", context->ActiveStep ? context->ActiveStep->Name : "",
                       failure);
    UnconstrainInput();
    HideFTUE(nullptr);
}

// Resets the step to break a reference cycle: the step's context refers to this manager.
void FTUEManager::Shutdown() {
    _step.reset();
    for (const Interface& each : std::exchange(_shown, {}))
        if (each) each->HideImmediate();
}

bool FTUEManager::AllowHardwareBackButton() {
    if (!_step || _step->isCovered || (_step->effect && _step->effect->AllowHardwareBackButton)) return true;
    if (_step->overlay && !_step->overlay->_overlay->IsMoving()) _step->overlay->_overlay->OnClickBlocker();
    return false;
}

void FTUEManager::SuppressInput(bool isSuppressed) {
    const Ref<Container> services = _services.Lock();
    if (std::exchange(_isSuppressing, isSuppressed) == isSuppressed || !services->Has<EventSystemManager>()) return;
    const auto input = services->Resolve<EventSystemManager>();
    if (isSuppressed)
        input->AddEventSuppressorOnNextFrame(RefTo(this));
    else
        input->RemoveEventSuppressorOnNextFrame(RefTo(this));
}

void FTUEManager::ConstrainInput(const Ref<ConstrainInputEffect>& effect, const Context& context) {
    const auto input = Get<EventSystemManager>();
    if (bool isDisabled = false;
        effect->DisableAllInput && effect->DisableAllInput->TryEvaluate(context, isDisabled) && isDisabled)
        input->AddEventSystemSuppressor(_inputLock);
    else
        input->RemoveEventSystemSuppressor(_inputLock);
    if (!effect->AllowedTarget) return;
    if (!effect->RetainPreviousConstraints) _allowed->clear();
    Ref<Object> found;
    if (!effect->AllowedTarget->TryEvaluate(context, found) || !found)
        return QzLogger::LogError("UI", "ConstrainInput failed to evaluate target expression {0}",
                                  effect->AllowedTarget);
    SceneObject* target = ObjectOf(found);
    if (!target)
        return QzLogger::LogError("UI", "Unknown result type from target expression {0}", effect->AllowedTarget);
    if (effect->AllowedSubTargets.empty()) _allowed->emplace_back(target);
    for (const std::string& name : effect->AllowedSubTargets) {
        if (name.empty()) continue;
        const auto* place = target->Get<FTUEInterface>();
        if (!place)
            return QzLogger::LogError(
                "UI", "ConstrainInput specifies a sub target expression, but target isn't a FTUEInterface");
        SceneObject* part = place->TryGetTarget(name);
        if (!part)
            return QzLogger::LogError("UI", "ConstrainInput could not find subtarget {0} on FTUEInterface {1}", name,
                                      target->Name);
        _allowed->emplace_back(part);
    }
}

void FTUEManager::UnconstrainInput() {
    _allowed->clear();
    const Ref<Container> services = _services.Lock();
    if (services->Has<EventSystemManager>())
        services->Resolve<EventSystemManager>()->RemoveEventSystemSuppressor(_inputLock);
}

void FTUEManager::AddTarget(const std::string& key, const Ref<IUXObject>& target) {
    if (key.empty() || !target) return;
    auto& all = _targets[key];
    if (std::ranges::none_of(all, [&](const auto& each) { return each.Lock() == target; })) all.emplace_back(target);
}

void FTUEManager::RemoveTarget(const std::string& key, const Ref<IUXObject>& target) {
    auto* all = _targets.Find(key);
    if (!all) return;
    std::erase_if(*all, [&](const auto& each) { return !each.IsAlive() || each.Lock() == target; });
    if (all->empty()) _targets.Remove(key);
}

std::vector<std::string> FTUEManager::GetTargetNames() const {
    std::vector<std::string> names;
    for (const auto& [key, targets] : _targets) names.push_back(key);
    return names;
}

Ref<Object> FTUEManager::GetTarget(const std::string& name, int32_t index) const {
    if (name.empty()) return _topLevelInterface ? RefTo<Object>(&_topLevelInterface->Owner()) : nullptr;
    const auto* all = _targets.Find(name);
    if (!all) QzLogger::LogVerbose("FTUEManager", "GetTargets failed to find '{0}'", name);
    for (const auto& each : all ? *all : std::vector<WeakRef<IUXObject>>()) {
        SceneObject* object = each.IsAlive() ? ObjectOf(RefTo<Object>(each.Lock().AsObject())) : nullptr;
        if (object && index-- == 0) return RefTo<Object>(object);
    }
    return nullptr;
}

Handle<SceneObject> FTUEManager::Resolve(const Context& context, const Target& target) const {
    Ref<Object> found;
    if (!target->TryEvaluate(context, found)) {
        QzLogger::LogError("UI", "Failed to evaluate target expression {0}", target);
        return {};
    }
    if (!found) { // the player may have left the target's screen
        QzLogger::LogVerbose("UI", "The target {0} isn't there", target);
        return {};
    }
    SceneObject* object = ObjectOf(found);
    if (!object) QzLogger::LogError("UI", "Unknown result type from target expression {0}", target);
    return object;
}

bool FTUEManager::TryGetObject(const Context& context, const Target& targetExp, const std::string& subTarget,
                               Ref<Object>& object, bool quiet) {
    object = nullptr;
    if (!targetExp) return false;
    Ref<Object> found;
    if (!targetExp->TryEvaluate(context, found) || !found) {
        if (!quiet)
            QzLogger::LogError("UI", "FTUE TryGetSceneObject - failed to evaluate target expression {0}", targetExp);
        return false;
    }
    SceneObject* target = ObjectOf(found);
    if (!target) {
        QzLogger::LogError("UI", "FTUE TryGetSceneObject - unknown result type from target expression {0}", targetExp);
        return false;
    }
    if (quiet && !target->IsActive()) return false; // lets steps wait until the target is visible
    if (!subTarget.empty()) {
        const auto* place = target->Get<FTUEInterface>();
        SceneObject* part = place ? place->TryGetTarget(subTarget) : nullptr;
        if (!place)
            QzLogger::LogError("UI",
                               "FTUE TryGetSceneObject - specifies a sub target string, but target doesn't have a "
                               "FTUEInterface");
        else if (!part)
            QzLogger::LogError("UI", "FTUE TryGetSceneObject - could not find subtarget {0} on FTUEInterface {1}",
                               subTarget, target->Name);
        target = part;
    }
    object = RefTo<Object>(target);
    return target;
}

SceneObject* FTUEManager::FindObject(const Context& context, const Target& target, const std::string& subTarget) {
    Ref<Object> found;
    return TryGetObject(context, target, subTarget, found, false) ? found.As<SceneObject>().Get() : nullptr;
}

} // namespace Brackwen::Client
