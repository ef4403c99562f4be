#include "client/characters/CharacterUX.h"

#include "client/assets/helpers/SceneHelpers.h"
#include "client/audio/QzAudioManager.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "game/characters/ProtoCharacter.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Client {

using Core::QzLogger;
using LibraryEntry = CharacterLibrary::Entry;

QZ_RECORD(LibraryEntry, Name, Timeline)
QZ_COMPONENT(CharacterLibrary, Component, Entries, Sounds)

CharacterUX::CharacterUX(Ref<Sim::Proto::ProtoCharacter> character, Ref<IAssetLoader> assetLoader,
                         Ref<QzAudioManager> audio)
    : _character(std::move(character)), _assetLoader(std::move(assetLoader)), _audio(std::move(audio)),
      _modelTemplate(Load(_character->ModelTemplate)), _timelines(Load(_character->TimelineLibraryName)),
      _sounds(Load(_character->AudioEventLibraryName)) {
    for (const auto& attachment : _character->Attachments) _attachments.push_back(Load(attachment->Template));
    EachBank([this](const std::string& bank) { _audio->LoadBankAsync(bank); });
}

void CharacterUX::EachBank(const std::function<void(const std::string&)>& visit) const {
    for (const std::string& bank : _character->SoundBankNames)
        if (_audio && !bank.empty() && bank != "null") visit(bank);
}

Task<Ref<SceneObject>> CharacterUX::Load(std::string path) {
    if (path.empty()) co_return nullptr;
    const TaskCompletionSource<Ref<SceneObject>> loaded;
    _assetLoader->Load(TypeOf<SceneObject>(), path, RefTo<Object>(this),
                       [loaded](const Ref<Object>& asset) { loaded.SetResult(asset.As<SceneObject>()); });
    const Ref<SceneObject> asset = co_await loaded.GetTask();
    if (!asset) QzLogger::LogWarning("UX", "A character's {0} is missing.", path);
    co_return asset;
}

Task<> CharacterUX::ActivateAsync(Handle<SceneObject> parent) {
    const Ref<CharacterUX> self = RefTo(this);
    const Ref<SceneObject> pattern = co_await _modelTemplate;
    co_await _timelines;
    co_await _sounds;
    for (const auto& attachment : _attachments) co_await attachment;
    if (_isShutDown || !pattern || !parent) co_return;
    _model = pattern->Instantiate(parent.Get()).Get();
    const float scale = _character->Scale;
    _model->Place.scale = {scale, scale}, _model->Place.depthScale = scale;
    for (size_t i = 0; i < _attachments.size(); ++i)
        if (const Ref<SceneObject>& worn = _attachments[i].Result()) Wear(*worn, i);
}

void CharacterUX::Wear(const SceneObject& attachment, size_t index) {
    const auto& wanted = *_character->Attachments[index];
    SceneObject* joint = FindNamedDescendant(*_model, wanted.ParentJoint);
    const Ref<SceneObject> worn = attachment.Instantiate(joint ? joint : _model.Get());
    const Vector3<float>&at = wanted.PositionOffset, &turn = wanted.RotationOffset, &scale = wanted.Scale;
    worn->Place.position = {at.x, at.y}, worn->Place.depth = at.z;
    worn->Place.turn = {turn.x, turn.y, turn.z};
    worn->Place.scale = {scale.x, scale.y}, worn->Place.depthScale = scale.z;
}

void CharacterUX::PlayTimeline(const std::string& name, TimelineWrap wrap) {
    auto* player = _model ? _model->Get<TimelinePlayer>() : nullptr;
    if (!player) return;
    player->Stop();
    const auto* library = _timelines.Result() ? _timelines.Result()->Get<CharacterLibrary>() : nullptr;
    const auto entries = library ? library->Entries : std::vector<LibraryEntry>();
    const auto found = std::ranges::find(entries, name, &LibraryEntry::Name);
    if (found == entries.end())
        return QzLogger::LogWarning("UX", "CharacterUX '{0}' Timeline not found: {1}.", _character->FriendlyName, name);
    player->Wrap = wrap;
    player->Play(found->Timeline);
}

void CharacterUX::PlaySoundUI(const std::string& name, float volume, float pitch) {
    if (!_audio) return;
    const auto* library = _sounds.HasEnded() && _sounds.Result() ? _sounds.Result()->Get<CharacterLibrary>() : nullptr;
    const AudioEventLibrary::Entry* entry = library ? library->Sounds.GetEntry(name) : nullptr;
    _audio->PostEvent(entry ? entry->Event : name, volume, pitch * _character->AudioPitch);
}

void CharacterUX::Shutdown() {
    if (std::exchange(_isShutDown, true)) return;
    if (_model) _model->GetWorld()->Destroy(*_model);
    EachBank([this](const std::string& bank) { _audio->UnloadBank(bank); });
}

} // namespace Brackwen::Client
