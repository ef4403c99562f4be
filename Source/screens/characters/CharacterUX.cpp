#include "screens/characters/CharacterUX.h"

#include "core/logging/QzLogger.h"
#include "engine/animation/Animator.h"
#include "engine/render/Collider.h"
#include "engine/space/Solid.h"
#include "engine/ui/DescribeComponent.h"
#include "game/characters/ProtoCharacter.h"
#include "runtime/tasks/Combine.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/assets/helpers/SceneHelpers.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/characters/IBowstring.h"
#include "screens/frame/TaskExtensions.h"

#include <random>

namespace Brackwen::Client {

using Core::QzLogger;
using LibraryEntry = CharacterLibrary::Entry;

QZ_RECORD(LibraryEntry, Name, Timeline, TargetCountTimelines)
QZ_COMPONENT(CharacterLibrary, Component, Entries, Sounds)

CharacterUX::CharacterUX(Ref<Sim::Proto::ProtoCharacter> character, Ref<IAssetLoader> assetLoader,
                         Ref<QzAudioManager> audio)
    : _character(std::move(character)), _assetLoader(std::move(assetLoader)), _audio(std::move(audio)),
      _modelTemplate(
          Load(_character->ModelTemplate, "No model prefab '{0}' found for UX character '{1}'.", "template")),
      _dissolveTemplate(Load("FX/FX_Placeholder", "No dissolve controller prefab '{0}' found for UX character '{1}'.",
                             "dissolve controller")),
      _timelines(
          Load(_character->TimelineLibraryName, "CharacterUX '{1}' failed to load TimelineLibrary: {0}", "timeline")),
      _sounds(Load(_character->AudioEventLibraryName, "CharacterUX '{1}' failed to load AudioEventLibrary: {0}",
                   "audio event library")) {
    for (const auto& attachment : _character->Attachments)
        _attachments.push_back(Load(attachment->Template, "Attachment prefab '{0}' not found for UX character '{1}'.",
                                    "attachment " + attachment->Template));
    ForEachSoundBank([this](const std::string& bank) {
        const TaskCompletionSource<> ended;
        _soundBanks.emplace_back(bank, ended.GetTask());
        _audio->LoadBankAsync(bank, [bank, ended, character = _character](bool isLoaded) {
            if (!isLoaded)
                QzLogger::LogWarning("UX", "CharacterUX '{1}' failed to load SoundBank: {0}", bank,
                                     character->ProtoName());
            QzLogger::LogVerbose("Loading", "{0}: sound bank {1} loaded", character->ProtoName(), bank);
            ended.SetResult();
        });
    });
}

void CharacterUX::ForEachSoundBank(const std::function<void(const std::string&)>& visit) const {
    for (const std::string& bank : _character->SoundBankNames)
        if (_audio && !bank.empty() && bank != "null") visit(bank);
}

Task<Ref<SceneObject>> CharacterUX::Load(std::string path, const char* warning, std::string partName) {
    const auto character = _character; // a copy, because loading may outlive this object
    Ref<SceneObject> asset;
    if (!path.empty()) {
        const TaskCompletionSource<Ref<SceneObject>> loaded;
        _assetLoader->Load(TypeOf<SceneObject>(), path, RefTo<Object>(this),
                           [loaded](const Ref<Object>& found) { loaded.SetResult(found.As<SceneObject>()); });
        asset = co_await loaded.GetTask();
        if (!asset) QzLogger::LogWarning("UX", warning, path, character->ProtoName());
    }
    QzLogger::LogVerbose("Loading", "{0}: {1} loaded", character->ProtoName(), partName);
    co_return asset;
}

// Waits up to `cMaxWait` for the sound banks, because the character's greeting needs them.
Task<> CharacterUX::WaitForSounds(Handle<SceneObject> parent) const {
    constexpr float cMaxWait = 0.1f; // seconds
    std::vector<Task<>> all;
    for (const auto& [bank, loaded] : _soundBanks) all.push_back(loaded);
    const Task<> loaded = WhenAll(all);
    if (loaded.HasEnded() || !parent) co_return;
    const Task<> timeout =
        parent->GetWorld()->Animations.Play({.target = parent, .seconds = cMaxWait, .isUnscaled = true});
    (void)co_await WhenAny({loaded, timeout});
    for (const auto& [bank, ended] : _soundBanks)
        if (!ended.HasEnded())
            QzLogger::LogWarning("Loading", "{0}: timeout attempting to load soundbank {1}", _character->ProtoName(),
                                 bank);
}

Task<> CharacterUX::ActivateAsync(Handle<SceneObject> parent) {
    const Ref<SceneObject> modelTemplate = co_await _modelTemplate;
    co_await _dissolveTemplate;
    co_await _timelines;
    co_await _sounds;
    for (const auto& attachment : _attachments) co_await attachment;
    co_await WaitForSounds(parent);
    if (_isShutDown || !modelTemplate || !parent) co_return;
    if (!_model) CreateModel(*modelTemplate, *parent);
    _model->SetActive(true);
    SetAnimatorParameters();
}

void CharacterUX::CreateModel(const SceneObject& modelTemplate, SceneObject& parent) {
    _model = modelTemplate.Instantiate(&parent).Get();
    const float scale = _character->Scale;
    _model->Place.scale = {scale, scale};
    _model->Place.depthScale = scale;
    for (size_t i = 0; i < _attachments.size(); ++i)
        if (const Ref<SceneObject>& attachment = _attachments[i].Result()) AddAttachment(*attachment, i);
    if (const Ref<SceneObject>& dissolve = _dissolveTemplate.Result())
        _dissolveController = dissolve->Instantiate(_model.Get())->Get<DissolveController>();
    Tint.SetModel(_model.Get());
    AddTouchArea();
    ListenToAnimations();
}

// Adds a collider for touches. It is a box around the character that starts at the feet.
void CharacterUX::AddTouchArea() const {
    const auto height = static_cast<float>(_character->HeightBounds);
    const float width = 2 * static_cast<float>(_character->Radius);
    auto& collider = _model->Add<Collider>();
    collider._center = {0, height / 2, 0};
    collider._size = {width, height, width};
}

void CharacterUX::AddAttachment(const SceneObject& attachment, size_t index) {
    const auto& settings = *_character->Attachments[index];
    SceneObject* joint = GetJoint(settings.ParentJoint);
    const Ref<SceneObject> attached = attachment.Instantiate(joint ? joint : _model.Get());
    const Vector3<float>&at = settings.PositionOffset, &turn = settings.RotationOffset, &scale = settings.Scale;
    attached->Place.position = {at.x, at.y};
    attached->Place.depth = at.z;
    attached->Place.turn = {turn.x, turn.y, turn.z};
    attached->Place.scale = {scale.x, scale.y};
    attached->Place.depthScale = scale.z;
    _attachedObjects.emplace_back(settings.Name, attached.Get());
}

void CharacterUX::Deactivate() {
    if (_model) _model->SetActive(false);
}

SceneObject* CharacterUX::GetJoint(std::string_view name) const {
    return _model ? FindNamedDescendant(*_model, name) : nullptr;
}

std::vector<SceneObject*> CharacterUX::GetAttachments(std::string_view name) const {
    std::vector<SceneObject*> all;
    for (const auto& [attachedName, object] : _attachedObjects)
        if (object && attachedName == name) all.push_back(object.Get());
    return all;
}

void CharacterUX::SetShowWeapons(bool isShown) const {
    for (const char* joint : {"left_weapon", "right_weapon"})
        if (SceneObject* weapon = GetJoint(joint)) weapon->SetActive(isShown);
}

void CharacterUX::SetVisibility(bool isVisible) const {
    if (!_model) return;
    for (Solid* part : _model->GetAllBelow<Solid>()) part->SetEnabled(isVisible);
}

// Uses a random offset and speed for the idle animation, so that identical characters don't move in sync.
void CharacterUX::SetAnimatorParameters() const {
    auto* animator = _model ? _model->GetBelow<Animator>() : nullptr;
    if (!animator || !animator->Controller()) return;
    static std::minstd_rand sRandom(1);
    const auto randomBetween = [](float min, float max) { return std::uniform_real_distribution(min, max)(sRandom); };
    animator->SetBool("InTown", _isInTown);
    animator->SetFloat("IdleOffset", randomBetween(0, 1));
    animator->SetFloat("IdleSpeed", randomBetween(0.9f, 1.1f));
}

void CharacterUX::SetInTown(bool isInTown) {
    _isInTown = isInTown;
    auto* animator = _model && _model->IsActive() ? _model->GetBelow<Animator>() : nullptr;
    if (animator && animator->Controller()) animator->SetBool("InTown", isInTown);
}

void CharacterUX::ListenToAnimations() {
    auto* animator = _model->GetBelow<Animator>();
    if (!animator) return;
    SceneObject& animated = animator->Owner();
    auto* receiver = animated.Get<AnimationEventReceiver>();
    if (!receiver) receiver = &animated.Add<AnimationEventReceiver>();
    receiver->genericEvent.Add([self = WeakTo(this)](SceneObject&, const std::string& name) {
        if (const Ref<CharacterUX> character = self.Lock()) character->OnGenericEvent.Raise(*character, name);
    });
    receiver->impactEvent.Add([self = WeakTo(this)](SceneObject&, ImpactType type, int32_t count) {
        if (const Ref<CharacterUX> character = self.Lock()) character->OnImpactEvent.Raise(*character, type, count);
    });
    receiver->grabBowstringEvent.Add([self = WeakTo(this)](SceneObject&, const std::string& joint) {
        if (const Ref<CharacterUX> character = self.Lock()) character->GrabBowstring(joint);
    });
    receiver->releaseBowstringEvent.Add([self = WeakTo(this)](SceneObject&) {
        const Ref<CharacterUX> character = self.Lock();
        if (auto* bow = character && character->_model ? character->_model->GetBelow<IBowstring>() : nullptr)
            bow->ReleaseBowstring();
    });
    receiver->soundEvent.Add([self = WeakTo(this)](SceneObject&, const std::string& name) {
        if (const Ref<CharacterUX> character = self.Lock()) DeferredClient::ForgetTask(character->PlaySound(name));
    });
}

// Attaches the bowstring to the named joint, or to the right hand if `joint` is empty. Does nothing if the character
// has no such joint or no bow.
void CharacterUX::GrabBowstring(const std::string& joint) const {
    SceneObject* hand = GetJoint(joint.empty() ? "right_weapon" : joint);
    if (auto* bow = hand ? _model->GetBelow<IBowstring>() : nullptr) bow->GrabBowstring(hand);
}

Ref<Engine::Timeline> CharacterLibrary::GetTimeline(std::string_view name, size_t targets) const {
    const auto found = std::ranges::find(Entries, name, &LibraryEntry::Name);
    if (found == Entries.end()) return nullptr;
    const auto& byTargetCount = found->TargetCountTimelines;
    return targets > 0 && targets <= byTargetCount.size() && byTargetCount[targets - 1] ? byTargetCount[targets - 1]
                                                                                        : found->Timeline;
}

const CharacterLibrary* CharacterUX::Timelines() const {
    return _timelines.HasSucceeded() && _timelines.Result() ? _timelines.Result()->Get<CharacterLibrary>() : nullptr;
}

bool CharacterUX::HasTimeline(std::string_view name) const { return Timelines() && Timelines()->GetTimeline(name); }

namespace {

// Completes `ended` when the TimelinePlayer stops or is given another timeline.
struct WatchedPlay final : Object {
    void OnStopped(const Ref<TimelinePlayer>&) { ended.TrySetResult(); }
    const TaskCompletionSource<> ended;
};

} // namespace

Task<> CharacterUX::PlayTimeline(std::string name, TimelineWrap wrap, float wait) {
    const Handle<TimelinePlayer> player = _model ? _model->Get<TimelinePlayer>() : nullptr;
    if (player) player->Stop();
    const Ref<Engine::Timeline> timeline = Timelines() ? Timelines()->GetTimeline(name) : nullptr;
    if (!timeline) {
        QzLogger::LogWarning("UX", "CharacterUX '{0}:{2}' Timeline not found: {1}.", _character->ProtoName(), name,
                             _model ? _model->Name : "No Model");
        co_return;
    }
    if (!player) co_return;
    player->Wrap = wrap;
    player->Play(timeline);
    if (wrap == TimelineWrap::None && wait <= 0) {
        const auto play = New<WatchedPlay>();
        player->Stopped.Add({play.Get(), &WatchedPlay::OnStopped});
        if (player->IsPlaying()) co_await play->ended.GetTask();
        co_return;
    }
    const float length = wrap == TimelineWrap::Loop ? 0 : timeline->Length;
    const float seconds = wait <= 0 ? length : wrap == TimelineWrap::Hold ? wait + length : wait;
    if (seconds > 0) co_await player->GetWorld().Animations.Play({.target = _model, .seconds = seconds});
}

std::string CharacterUX::GetSoundEvent(const std::string& sound) const {
    const auto* library =
        _sounds.HasSucceeded() && _sounds.Result() ? _sounds.Result()->Get<CharacterLibrary>() : nullptr;
    const AudioEventLibrary::Entry* entry = library ? library->Sounds.GetEntry(sound) : nullptr;
    return entry && !entry->Event.empty() ? entry->Event : sound;
}

void CharacterUX::PlaySoundUI(const std::string& name, float volume, float pitch) {
    if (_audio) _audio->PostEvent(GetSoundEvent(name), volume, pitch * _character->AudioPitch);
}

Task<> CharacterUX::PlaySound(std::string name, float volume, float pitch) {
    if (!_audio) co_return;
    const TaskCompletionSource<> ended;
    const uint32_t playingId = _audio->PostEvent(GetSoundEvent(name), volume, pitch * _character->AudioPitch,
                                                 _model.Get(), [ended](uint32_t) { ended.SetResult(); });
    if (playingId != 0) co_await ended.GetTask();
}

Task<> CharacterUX::DeathDissolve(float seconds) {
    if (!_model || !_dissolveController) co_return;
    Tint.SetModel(nullptr);
    co_await _dissolveController->Dissolve(*_model, seconds);
}

void CharacterUX::ResetDissolve() {
    if (!_model || !_dissolveController) return;
    _dissolveController->ResetDissolve();
    Tint.SetModel(_model.Get());
}

Task<> CharacterUX::WaitUntilAnimatorState(std::vector<std::string> states, float timeout) {
    const Handle<Animator> animator = _model ? _model->GetBelow<Animator>() : nullptr;
    constexpr float cStep = 0.25f; // seconds
    for (float waited = 0; animator && waited < timeout; waited += cStep) {
        if (std::ranges::find(states, animator->State()) != states.end()) co_return;
        co_await animator->GetWorld().Animations.Play(
            {.target = animator.Get(), .seconds = std::min(cStep, timeout - waited), .isUnscaled = true});
    }
}

void CharacterUX::Shutdown() {
    if (std::exchange(_isShutDown, true)) return;
    if (_model) {
        ResetDissolve();
        _model->GetWorld()->Destroy(*_model);
    }
    Tint.SetModel(nullptr);
    ForEachSoundBank([this](const std::string& bank) { _audio->UnloadBank(bank); });
}

} // namespace Brackwen::Client
