#include "features/tutorial/FTUEInterface.h"

#include "engine/ui/DescribeComponent.h"
#include "game/tutorial/Effects.h"

#include <ranges>

namespace Brackwen::Client {

using HeadEntry = FTUEInterface::TalkingHeadEntry;
using RectEntry = FTUEInterface::RectEntry;
QZ_RECORD(HeadEntry, Key, Value)
QZ_RECORD(RectEntry, Key, Value)

void FTUETarget::Describe(DescriptionOf<FTUETarget>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("Camera", &FTUETarget::Camera);
    DescribeTarget(type);
}
QZ_COMPONENT(FTUEInterface, FTUETarget, _overlay, _arrow, _talkingHeadEntries, _interactRectEntries, Scrim)

Engine::SceneObject* FTUEInterface::TryGetTarget(const std::string& name) const {
    for (const RectEntry& entry : std::views::reverse(_interactRectEntries))
        if (entry.Key == name && entry.Value) return entry.Value.Get();
    return nullptr;
}

std::optional<Rect> FTUEInterface::TryGetInteractRect(const std::string& name) const {
    const Engine::SceneObject* named = TryGetTarget(name);
    if (!named) return {};
    const auto* target = named->Get<FTUETarget>();
    return FindOnScreen(*named, target ? target->Camera.Get() : nullptr);
}

void FTUEInterface::AddAliasMapping(const std::string& name, const std::string& alias) {
    if (Engine::SceneObject* named = TryGetTarget(name); named && !TryGetTarget(alias))
        _interactRectEntries.push_back({alias, named});
}

bool FTUEInterface::SetTalkingHead(const FTUETalkingHead::Info& info) {
    const auto isThere = [&](const TalkingHeadEntry& entry) { return entry.Value && entry.Key == info.Position; };
    if (std::ranges::none_of(_talkingHeadEntries, isThere)) return false;
    std::erase_if(_speaking, [&](const auto& other) { return other.Position == info.Position; });
    _speaking.push_back(info);
    return true;
}

// Speakers who also speak in the next step stay visible.
void FTUEInterface::HideOrUpdateTalkingHeads() {
    for (const auto& [position, head] : _talkingHeadEntries) {
        if (!head) continue;
        const auto next = std::ranges::find(_speaking, position, &FTUETalkingHead::Info::Position);
        const auto state = head->CurrentState();
        const bool isVisible = state == FTUETalkingHead::State::Showing || state == FTUETalkingHead::State::Visible;
        if (next != _speaking.end() && isVisible && head->CurrentName() == next->Name) {
            head->UpdateTalkingHead(*next);
            _speaking.erase(next);
        } else {
            head->Hide();
        }
    }
}

void FTUEInterface::ShowTalkingHeads() {
    for (const FTUETalkingHead::Info& info : std::exchange(_speaking, {}))
        for (const auto& [position, head] : _talkingHeadEntries)
            if (head && position == info.Position) {
                head->SetTalkingHead(info);
                head->Show();
            }
}

void FTUEInterface::SetScrim(bool isShown) {
    if (!Scrim || (!isShown && !HasScrim())) return;
    if (!isShown) return Scrim->TransitionClose([](DialogTransitionBase& scrim) { scrim.Owner().SetActive(false); });
    Scrim->Owner().SetActive(true);
    Scrim->Initialize();
    Scrim->TransitionOpen({});
}

void FTUEInterface::Hide(const Ref<HideFTUEEffect>& effect) {
    for (const auto& [position, head] : _talkingHeadEntries)
        if (head) head->Hide();
    if (_arrow) _arrow->Hide(HideFTUEEffect::GetDuration(effect, _arrow->_fadeOutDuration));
    if (_overlay) _overlay->Hide(HideFTUEEffect::GetDuration(effect, FTUEOverlay::cFadeTime));
    SetScrim(false);
}

void FTUEInterface::HideImmediate() {
    for (const auto& [position, head] : _talkingHeadEntries)
        if (head) head->HideImmediate();
    if (_arrow) _arrow->HideImmediate();
    if (_overlay) _overlay->HideImmediate();
    if (Scrim) Scrim->Owner().SetActive(false);
}

bool FTUEInterface::AreHeadsMoving() const {
    return std::ranges::any_of(_talkingHeadEntries,
                               [](const auto& entry) { return entry.Value && entry.Value->IsMoving(); });
}

bool FTUEInterface::IsMoving() const {
    return AreHeadsMoving() || (_arrow && _arrow->IsMoving()) || (_overlay && _overlay->IsMoving());
}

} // namespace Brackwen::Client
