// Shows the steps of the tutorial: each step appears, follows its target, and disappears.
#include "core/events/Publish.h"
#include "engine/ui/Screen.h"
#include "features/tutorial/FTUEManager.h"
#include "features/tutorial/TutorialEvents.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/ColorUtils.h"
#include "screens/ui/root/UIManager.h"
#include "screens/ui/transitions/TransitionManager.h"

namespace Brackwen::Client {

static float ToFloat(FixedPointNumber number) { return static_cast<float>(number.ToDouble()); }

bool FTUEManager::Step::LimitsTouches(const Objects& allowed) const {
    return isBlocked ||
           (overlay && !(info.InteractRect == cWholeScreen && info.AllowAllPointerInteractions && allowed.empty()));
}

FTUEInterface& FTUEManager::TopLevelInterface() {
    if (!_topLevelInterface) {
        const auto model = Get<IAssetLoader>()->Load<SceneObject>(TOP_LEVEL_INTERFACE_PATH);
        if (model) _topLevelInterface = model->Instantiate(Get<UIManager>()->FTUELayer.Get())->Get<FTUEInterface>();
        if (!_topLevelInterface) throw NullReferenceException("FTUEInterface cannot be null");
    }
    return *_topLevelInterface;
}

FTUEManager::Interface FTUEManager::ChooseInterface(Step& step, const std::function<bool(FTUEInterface&)>& isFitting) {
    Interface place;
    for (const Interface& each : step.targetInterfaces)
        if (each && !place && isFitting(*each)) place = each;
    if (!place) {
        FTUEInterface& own = TopLevelInterface();
        if (!isFitting(own)) return {};
        place = &own;
    }
    if (std::ranges::find(step.usedInterfaces, place) == step.usedInterfaces.end())
        step.usedInterfaces.push_back(place);
    return place;
}

void FTUEManager::ShowFTUE(const Ref<ShowFTUEEffect>& effect, const Context& context) {
    if (effect) PlaySound(effect->OnShowSound);
    if (!effect || !context) return HideFTUE(nullptr);
    Step step{.effect = effect, .context = context};
    if (effect->Target) step.target = step.highlighted = Resolve(context, effect->Target);
    step.highlightRect = effect->HighlightRect;
    if (step.target)
        for (FTUEInterface* each : step.target->GetAllBelow<FTUEInterface>(Among::Active))
            step.targetInterfaces.emplace_back(each);
    for (const auto& all : {_shown, step.targetInterfaces})
        for (const Interface& each : all)
            if (each) each->StartUpdate();
    PrepareOverlay(step);
    PrepareArrow(step);
    PrepareTalkingHeads(step);
    if (step.usedInterfaces.empty()) return HideFTUE(nullptr); // a step that shows nothing would never end
    ShowStep(std::move(step));
}

FTUEOverlay::Action FTUEManager::MakeAction(const Effects& effects, const std::string& sound, const Context& context) {
    if (effects.empty()) return nullptr;
    // Ignores further taps while the effects are running.
    return [self = WeakTo(this), effects, sound, context, running = std::make_shared<Task<>>()] {
        const Ref<FTUEManager> manager = self.Lock();
        if (!manager || (*running && !running->HasEnded())) return;
        manager->PlaySound(sound);
        manager->Get<DeferredClient::ISequencer>()->RunUnsequenced(
            [manager, effects, context, running] { return *running = manager->Run(effects, context); });
    };
}

void FTUEManager::PrepareOverlay(Step& step) {
    const ShowFTUEEffect& effect = *step.effect;
    if (!effect.HighlightRect && !effect.InteractRect && !effect.Narrative && effect.OnInteract.empty()) return;
    step.info = {
        .OnClickBlocked = MakeAction(effect.OnClickBlocked, effect.OnClickBlockedSound, step.context),
        .OnInteract = MakeAction(effect.OnInteract, effect.OnInteractSound, step.context),
        .RoundedHighlightRect = effect.RoundedHighlightRect,
        .HideHighlightRect = effect.HighlightRect && (effect.Narrative || effect.HighlightRect->Hidden),
        .AllowAllPointerInteractions = effect.AllowAllPointerInteractions,
        .AllowClickInteractions = effect.AllowClickInteractions,
        .AllowDragAndDropInteractions = effect.AllowDragAndDropInteractions,
        .BottomGradiantVisible = !effect.BottomGradientHidden,
        .InteractTimeout = effect.InteractTimeout,
    };
    // If taps have no effects of their own, this is the last line of a conversation, and a tap closes it.
    if (effect.Narrative && !step.info.OnClickBlocked)
        step.info.OnClickBlocked = [self = WeakTo(this)] {
            const Ref<FTUEManager> manager = self.Lock();
            if (manager && !manager->IsExecutingEffect()) manager->HideFTUE(nullptr);
        };
    step.overlay = ChooseInterface(step, [](const FTUEInterface& place) { return static_cast<bool>(place._overlay); });
}

void FTUEManager::PrepareArrow(Step& step) {
    const auto& arrow = step.effect->InteractArrow;
    if (!arrow || (step.effect->Target && !step.target && arrow->Target.empty())) return; // the target no longer exists
    step.look = {.Angle = -ToFloat(arrow->Angle),
                 .Offset = ToFloat(arrow->Offset),
                 .PositionOffset = {ToFloat(arrow->PositionXOffset), ToFloat(arrow->PositionYOffset)},
                 .Tint = UI::ColorUtils::ToColor(arrow->Color),
                 .Flip = arrow->Flip,
                 .IsRectangle = arrow->IsRectangle,
                 .Scale = arrow->Scale ? ToFloat(*arrow->Scale) : 1};
    step.arrow = ChooseInterface(step, [](const FTUEInterface& place) { return static_cast<bool>(place._arrow); });
}

// Returns the line's text, or the speaker's if the line has none.
static std::string FirstOf(const Ref<LocalizedString>& ofLine, const Ref<LocalizedString>& ofSpeaker) {
    const std::string text = TextOf(ofLine);
    return text.empty() ? TextOf(ofSpeaker) : text;
}

void FTUEManager::PrepareTalkingHeads(Step& step) {
    const auto ftue = Get<IProtoResolver>()->GetOrDefaultByID<ProtoFTUE>(HardCodedProtoIDs::FTUE);
    if (!ftue || !ftue->TalkingHeadList) return;
    const auto& speakers = *ftue->TalkingHeadList;
    Ref<ProtoFTUETalkingHead> speaker = speakers.Default(); // a line without a speaker keeps the previous speaker
    for (const auto& line : step.effect->TalkingHeads) {
        if (!line || line->Position.empty()) continue;
        if (!line->Key.empty()) speaker = speakers.Find(line->Key) ? speakers.Find(line->Key) : speakers.Default();
        const auto color = line->TalkingHeadColor ? line->TalkingHeadColor : speaker->TalkingHeadColor;
        const FTUETalkingHead::Info info{
            .Position = line->Position,
            .Icon = line->Icon.empty() ? speaker->Icon : line->Icon,
            .Tint = UI::ColorUtils::ToColor(color.value_or(QzColor::white)),
            .Name = FirstOf(line->TalkingHeadName, speaker->TalkingHeadName),
            .Text = FirstOf(line->Message ? line->Message->Evaluate(step.context) : nullptr, speaker->DefaultText),
            .Fx = line->Fx.empty() ? speaker->Fx : line->Fx,
            .UseSkeletalAnim = line->UseSkeletalAnim || speaker->UseSkeletalAnim,
            .SkeletalAnimInfo = line->SkeletalAnimInfo ? line->SkeletalAnimInfo : speaker->SkeletalAnimInfo};
        ChooseInterface(step, [&](FTUEInterface& place) { return place.SetTalkingHead(info); });
    }
}

// Hides everything that doesn't belong to this step. The step's own parts appear afterwards, but an overlay that is
// already visible moves immediately.
void FTUEManager::ShowStep(Step step) {
    _step = std::move(step);
    for (const Interface& each : _step->usedInterfaces)
        if (std::ranges::find(_shown, each) == _shown.end()) _shown.push_back(each);
    UpdateRects();
    SuppressInput(_step->LimitsTouches(*_allowed));
    for (const Interface& each : std::vector(_shown)) {
        if (!each) continue;
        each->HideOrUpdateTalkingHeads();
        if (each->_arrow && !(each == _step->arrow && each->_arrow->ShownLook() == _step->look)) each->_arrow->Hide();
        if (each->_overlay && !(each == _step->overlay)) each->_overlay->Hide(FTUEOverlay::cFadeTime);
        if (_step->effect->HideScrim) each->SetScrim(false);
        if (_step->effect->ShowScrim) each->SetScrim(true);
    }
    if (_step->overlay && _step->overlay->_overlay->IsShown()) ShowOverlay();
    AdvancePhase();
}

void FTUEManager::ShowParts() {
    for (const Interface& each : std::vector(_step->usedInterfaces))
        if (each) each->ShowTalkingHeads();
    if (_step->arrow && _step->look) _step->arrow->_arrow->Show(*_step->look);
    if (!_step->overlay) return;
    FTUEOverlay& overlay = *_step->overlay->_overlay;
    overlay.AllowedInteractObjects = _allowed;
    if (!overlay.IsShown()) ShowOverlay();
}

// Shows the overlay, or moves it if it is already visible. Hints block no taps, not even while they appear.
void FTUEManager::ShowOverlay() {
    FTUEOverlay& overlay = *_step->overlay->_overlay;
    if (overlay.IsShown())
        overlay.MoveTo(_step->info);
    else
        overlay.Show(_step->info);
    if (!_step->LimitsTouches(*_allowed)) overlay.BlockInteraction(false);
}

static bool IsOpening(const SceneObject& target) {
    const auto* transitions = target.GetAbove<TransitionManager>();
    return transitions && (transitions->CurrentTransitionState() == TransitionState::lifecycle_revealing ||
                           transitions->CurrentTransitionState() == TransitionState::stack_revealing);
}

// Returns whether a dialog is open above the target. Ignores dialogs that the player can't close during the step.
bool FTUEManager::MustMakeWay() const {
    if (!_step->target || _step->LimitsTouches(*_allowed)) return false;
    const auto* own = _step->target->GetAbove<UILayer>(); // null for objects in the world, which are below all layers
    const auto scrims = Get<UIManager>()->Owner().GetAllBelow<BrackwenScrim>(Among::Active);
    return std::ranges::any_of(scrims, [&](const BrackwenScrim* scrim) {
        return !own || scrim->Owner().Parent()->Index() > own->Owner().Index();
    });
}

// Starts the next phase once all animations have ended. The step's parts also wait until the target's screen is open,
// and until dialogs above it are closed.
void FTUEManager::AdvancePhase() {
    using Phase = Step::Phase;
    if (!_step || _step->phase == Phase::Shown) return;
    const auto isMoving = [&](const Interface& each) {
        if (!each) return false;
        const bool isOverlayStaying = _step->phase == Phase::HidingPrevious && each == _step->overlay;
        return isOverlayStaying ? each->AreHeadsMoving() : each->IsMoving();
    };
    if (std::ranges::any_of(_shown, isMoving)) return;
    if (_step->phase == Phase::HidingPrevious) {
        if (MustMakeWay() || (_step->target && IsOpening(*_step->target))) return;
        _step->phase = Phase::Appearing;
        UpdateRects();
        ShowParts();
        return AdvancePhase();
    }
    _step->phase = Phase::Shown;
    SuppressInput(false);
    UpdateRects();
    if (_step->overlay && _step->effect)
        _step->overlay->_overlay->StartWaitCompleteRoutine(static_cast<float>(_step->effect->Duration.TotalSeconds()));
}

std::optional<Rect> FTUEManager::RectOf(const RectInfo* info, const Handle<SceneObject>& target) {
    const Vec2 screen = Screen::Of(*Get<UIManager>()).Size;
    if (info && !info->Target.empty()) {
        for (const Interface& each : _step->targetInterfaces)
            if (const auto named = each ? each->TryGetInteractRect(info->Target) : std::nullopt)
                return Adjust(info, *named, screen);
        const Interface own(&TopLevelInterface());
        // CleanUp() would destroy the interface if it weren't in both lists.
        for (std::vector<Interface>* kept : {&_step->usedInterfaces, &_shown})
            if (std::ranges::find(*kept, own) == kept->end()) kept->push_back(own);
        const auto named = own->TryGetInteractRect(info->Target);
        return named ? std::optional(Adjust(info, *named, screen)) : std::nullopt;
    }
    const bool isHighlight = info == _step->highlightRect.Get();
    if (!target && !isHighlight && _step->effect->Target) return {}; // the target no longer exists
    if (!target) return Adjust(info, cWholeScreen, screen);
    const auto* ftueTarget = target->Get<FTUETarget>();
    const auto found =
        FindOnScreen(*target, ftueTarget ? ftueTarget->Camera.Get() : nullptr, info && info->UseRenderRect);
    return found ? std::optional(Adjust(info, *found, screen)) : std::nullopt;
}

// Follows the step's target, because it may move, for example with a panel that is still opening.
void FTUEManager::UpdateRects() {
    if (_step->highlightRect)
        _step->info.HighlightRect = RectOf(_step->highlightRect.Get(), _step->highlighted).value_or(cWholeScreen);
    if (_step->effect) {
        const ShowFTUEEffect& effect = *_step->effect;
        if (effect.Narrative || (effect.InteractRect && effect.InteractRect->Hidden))
            _step->info.InteractRect = cNowhere;
        else if (effect.InteractRect)
            _step->info.InteractRect = RectOf(effect.InteractRect.Get(), _step->target).value_or(cWholeScreen);
        const auto pointedAt = _step->look ? RectOf(effect.InteractArrow.Get(), _step->target) : std::nullopt;
        if (pointedAt)
            _step->look->AnchorRect = *pointedAt;
        else
            _step->look.reset();
    }
    if (_step->phase == Step::Phase::HidingPrevious) return;
    if (_step->arrow && _step->look) _step->arrow->_arrow->Follow(_step->look->AnchorRect);
    if (!_step->overlay) return;
    FTUEOverlay& overlay = *_step->overlay->_overlay;
    overlay.Follow(_step->info.HighlightRect);
    overlay.SetInteractableRect(_step->isBlocked ? cNowhere : _step->info.InteractRect);
}

static bool IsInSight(const SceneObject& target) {
    if (!target.IsActive()) return false;
    const auto* ftueTarget = target.Get<FTUETarget>();
    const auto place = FindOnScreen(target, ftueTarget ? ftueTarget->Camera.Get() : nullptr);
    if (!place) return true;
    const Vec2 end = place->min + place->size;
    return place->min.x < 1 && place->min.y < 1 && end.x > 0 && end.y > 0;
}

// Hides the step if its target has disappeared or left the screen. Otherwise, the step might block the player.
void FTUEManager::Update(float) {
    if (_step) {
        const bool isSeen = _step->target && IsInSight(*_step->target);
        _step->wasTargetVisible |= isSeen;
        if (_step->wasTargetVisible && !isSeen) return HideFTUE(nullptr);
        const bool wasCovered = std::exchange(_step->isCovered, MustMakeWay());
        if (_step->isCovered && !wasCovered) {
            SuppressInput(false); // the player must be able to close the dialog
            for (const Interface& each : std::vector(_shown))
                if (each) each->Hide(nullptr);
            PrepareTalkingHeads(*_step);
            _step->phase = Step::Phase::HidingPrevious; // the step appears again once the dialog is closed
        }
        AdvancePhase();
        if (_step && _step->phase != Step::Phase::HidingPrevious) UpdateRects();
    }
    CleanUp();
}

void FTUEManager::CleanUp() {
    if (_shown.empty()) return;
    std::erase_if(_shown, [&](const Interface& each) {
        if (!each) return true;
        const bool isUsed = _step && std::ranges::find(_step->usedInterfaces, each) != _step->usedInterfaces.end();
        // A panel's scrim stays until a step or HideFTUE() hides it. The tutorial's own scrim ends with its interface.
        const bool hasScrim = each->HasScrim() && !(each == _topLevelInterface);
        return !isUsed && !each->IsMoving() && !hasScrim;
    });
    if (!_topLevelInterface || std::ranges::find(_shown, _topLevelInterface) != _shown.end()) return;
    SceneObject& own = _topLevelInterface->Owner();
    _topLevelInterface = {};
    own.GetWorld()->Destroy(own);
}

void FTUEManager::HideFTUE(const Ref<HideFTUEEffect>& effect) {
    _step.reset();
    SuppressInput(false); // lets the screen below respond to touches immediately
    for (const Interface& each : std::vector(_shown)) {
        if (!each) continue;
        if (effect && effect->Immediate)
            each->HideImmediate();
        else
            each->Hide(effect);
    }
    CleanUp();
    PublishGlobal(Sim::ClientEventDomains::Presentation(), FTUEHiddenEvent{});
}

// Moves the overlay's hole, and blocks all touches until the next step. If the effect has no hole, hides the overlay
// until the next update.
void FTUEManager::UpdateOverlay(const Ref<UpdateFTUEOverlayEffect>& effect, const Context& context) {
    if (!_step || !_step->overlay) return;
    FTUEOverlay& overlay = *_step->overlay->_overlay;
    if (_step->arrow) _step->arrow->_arrow->Hide();
    _step->look.reset();
    if (!effect->HighlightRect && !effect->HideHighlight) return overlay.Hide(FTUEOverlay::cFadeTime);
    _step->highlighted = effect->Target ? Resolve(context, effect->Target) : Handle<SceneObject>();
    if (_step->highlighted) { // search the interfaces of this object first
        const auto own = _step->highlighted->GetAllBelow<FTUEInterface>(Among::Active);
        _step->targetInterfaces.insert(_step->targetInterfaces.begin(), own.begin(), own.end());
    }
    _step->highlightRect = effect->HighlightRect;
    _step->info.HideHighlightRect = effect->HideHighlight || effect->HighlightRect->Hidden;
    _step->info.RoundedHighlightRect = effect->RoundedHighlightRect;
    _step->info.OnInteract = _step->info.OnClickBlocked = nullptr;
    _step->isBlocked = true;
    UpdateRects();
    ShowOverlay();
    if (_step->phase == Step::Phase::Shown) _step->phase = Step::Phase::Appearing;
}

void FTUEManager::HideOverlay() {
    if (!_step || !_step->overlay) return;
    _step->overlay->_overlay->Hide(FTUEOverlay::cFadeTime);
    _step->overlay = {};
    SuppressInput(false);
}

void FTUEManager::BlockInteraction(bool block) {
    if (!block) {
        if (_step && !_step->effect) return HideFTUE(nullptr); // the step only blocked the screen
        if (_step) _step->isBlocked = false;
        return;
    }
    if (!_step) _step = Step{.phase = Step::Phase::Appearing};
    _step->isBlocked = true;
    if (_step->overlay && _step->overlay->_overlay->IsShown()) return _step->overlay->_overlay->BlockInteraction(true);
    _step->overlay =
        ChooseInterface(*_step, [](const FTUEInterface& place) { return static_cast<bool>(place._overlay); });
    if (!_step->overlay) return;
    if (std::ranges::find(_shown, _step->overlay) == _shown.end()) _shown.push_back(_step->overlay);
    if (_step->phase != Step::Phase::HidingPrevious) _step->overlay->_overlay->Show(_step->info);
}

} // namespace Brackwen::Client
