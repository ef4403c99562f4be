#include "slots/scripts/ControlFaces.h"

#include "slots/controls/BaseButton.h"
#include "slots/scene/SlotEaseType.h"
#include "slots/screens/DragSlider.h"
#include "slots/screens/SliderDialog.h"
#include "slots/scripts/ScriptMemory.h"

namespace ZodaDerira2 {

// Buttons.

namespace {

using Button = Ref<BaseButton>;

// Sets the script's handler for an event of a button. It replaces the script's previous handler for that event, but not
// the machine's own handlers.
template<BaseButton::Event BaseButton::*cEvent>
void SetHandler(const Button& self, const Ref<LuaValue>& function, const char* name) {
    RequireFunction(function);
    Ref<WeakToken>& token = ScriptMemory::Of(self->Owner()).Handlers[name];
    if (token) token->Invoke();
    token = New<WeakToken>();
    (self.Get()->*cEvent)
        .Add({self.Get(), [function](BaseButton&, Button pressed) { function->Call({pressed}); }}, token);
}

} // namespace

void ButtonFace::Describe(DescriptionOf<ButtonFace>& type) {
    type.Property("IsEnabled", [](const Button&) { return true; });
    type.Method("SetButtonEnabled", [](const Button& self, bool isEnabled) { self->SetButtonEnabled(isEnabled); },
                {"self", "isEnabled"});
    type.Method("ChangeState",
                [](const Button& self, ButtonStateEnum state, bool isPlayingSound, bool isFiringEvent) {
                    self->ChangeState(state, isPlayingSound, isFiringEvent);
                },
                {"self", "state", "isPlayingSound", "isFiringEvent"})
        .Defaults({true, true});
    const std::vector<std::string> cParameters{"self", "function"};
    type.Method(
        "ApplyButtonPressedEventCallback",
        [](const Button& self, const Ref<LuaValue>& function) {
            SetHandler<&BaseButton::ButtonPressedEvent>(self, function, "Pressed");
        },
        cParameters);
    type.Method(
        "ApplyButtonDownEventCallback",
        [](const Button& self, const Ref<LuaValue>& function) {
            SetHandler<&BaseButton::ButtonDownEvent>(self, function, "Down");
        },
        cParameters);
    type.Method(
        "ApplyButtonUpEventCallback",
        [](const Button& self, const Ref<LuaValue>& function) {
            SetHandler<&BaseButton::ButtonUpEvent>(self, function, "Up");
        },
        cParameters);
    type.Method("ClearButtonPressedEvent", [](const Button& self) { self->ButtonPressedEvent.Clear(); }, {"self"});
}

// Sliders.

namespace {

using Slider = Ref<DragSlider>;

Vec3 ToVec3(Vec2 v) { return {v.x, v.y, 0}; }

// Adds a handler to an event of a slider. Throws if the function has ever been added to this slider, even if it was for
// another event or has been removed.
template<class... A, class MakeArguments>
void AddHandler(const Slider& self, WeakEvent<A...>& event, const char* name, const Ref<LuaValue>& function,
                MakeArguments makeArguments) {
    RequireFunction(function);
    ScriptMemory& memory = ScriptMemory::Of(self->Owner());
    for (const auto& [known, eventName] : memory.SliderFunctions)
        if (*known == *function) throw InvalidOperationException("The slider already has this function.");
    memory.SliderFunctions.emplace_back(function, name);
    const auto token = New<WeakToken>();
    memory.Handlers[name + std::to_string(memory.SliderFunctions.size() - 1)] = token;
    event.Add({self.Get(), [function, makeArguments](
                               DragSlider& slider, A... values) { function->Call(makeArguments(slider, values...)); }},
              token);
}

constexpr const char* cSliderEvents[] = {"StartDragEvent", "MovingEvent", "DraggingEvent", "NotDraggingEvent",
                                         "EndDragEvent"};

template<size_t cEvent> void AddFunction(const Slider& self, const Ref<LuaValue>& function) {
    const char* name = cSliderEvents[cEvent];
    const auto sliderOnly = [](DragSlider& slider) { return std::vector<Value>{RefTo(&slider)}; };
    const auto withOffset = [](DragSlider& slider, Vec2 offset) { return std::vector<Value>{RefTo(&slider), offset}; };
    if constexpr (cEvent == 0) AddHandler(self, self->startDragEvent, name, function, sliderOnly);
    if constexpr (cEvent == 1)
        AddHandler(self, self->OnSliderMovingEvent, name, function, [](DragSlider&, Vec2 to, Vec2 from) {
            return std::vector<Value>{ToVec3(to), ToVec3(from)};
        });
    if constexpr (cEvent == 2) AddHandler(self, self->draggingEvent, name, function, withOffset);
    if constexpr (cEvent == 3) AddHandler(self, self->notDraggingEvent, name, function, sliderOnly);
    if constexpr (cEvent == 4) AddHandler(self, self->endDragEvent, name, function, withOffset);
}

template<size_t cEvent> void RemoveFunction(const Slider& self, const Ref<LuaValue>& function) {
    ScriptMemory& memory = ScriptMemory::Of(self->Owner());
    for (size_t i = 0; i < memory.SliderFunctions.size(); ++i) {
        const auto& [known, name] = memory.SliderFunctions[i];
        if (!(*known == *function)) continue;
        if (name == cSliderEvents[cEvent]) memory.Handlers[name + std::to_string(i)]->Invoke();
        return;
    }
    throw KeyNotFoundException("The slider has no such function.");
}

void TweenPosition(const Slider& self, float seconds, Vec2 to, SlotEaseType ease) {
    Tweens& tweens = self->GetWorld().Animations;
    TweenId& moving = ScriptMemory::Of(self->Owner()).SliderTween;
    tweens.Stop(moving);
    moving = tweens.Start({.target = self.Get(),
                           .seconds = seconds,
                           .ease = Ease::Linear,
                           .step = [slider = self.Get(), from = self->GetUIPos(), to, ease](float t) {
                               slider->SetUIPos(Lerp(from, to, Evaluate(ease, t)));
                           }});
}

} // namespace

void SliderFace::Describe(DescriptionOf<SliderFace>& type) {
    type.Property(
        "UIPos", [](const Slider& self) { return ToVec3(self->GetUIPos()); },
        [](const Slider& self, const Vec3& to) {
            self->SetUIPos({to.x, to.y});
        });
    type.Property(
        "CanSlide", [](const Slider& self) { return self->IsSlideable(); },
        [](const Slider& self, bool canSlide) { self->SetSlideable(canSlide); });
    type.Property(
        "VerticalEnabled", [](const Slider& self) { return self->verticalEnabled; },
        [](const Slider& self, bool isEnabled) { self->verticalEnabled = isEnabled; });
    type.Property("GetMinPos", [](const Slider& self) { return self->least.y; });
    type.Property("GetMaxPos", [](const Slider& self) { return self->most.y; });
    type.Method("TweenYPositionTo",
                [](const Slider& self, float seconds, float y, SlotEaseType ease) {
                    TweenPosition(self, seconds, {self->GetUIPos().x, y}, ease);
                },
                {"self", "duration", "y", "ease"})
        .Defaults({SlotEaseType::Linear});
    type.Method("TweenUIPositionTo",
                [](const Slider& self, float seconds, const Vec3& to, SlotEaseType ease) {
                    TweenPosition(self, seconds, {to.x, to.y}, ease);
                },
                {"self", "duration", "target", "ease"})
        .Defaults({SlotEaseType::Linear});
    type.Method("ResetToStart",
                [](const Slider& self, float seconds) {
                    TweenPosition(self, seconds, {self->GetUIPos().x, self->least.y}, SlotEaseType::Linear);
                },
                {"self", "duration"})
        .Defaults({1.0f});
    [&]<size_t... N>(std::index_sequence<N...>) {
        (type.Method(std::string("Add") + cSliderEvents[N], &AddFunction<N>, {"self", "function"}), ...);
        (type.Method(std::string("Remove") + cSliderEvents[N], &RemoveFunction<N>, {"self", "function"}), ...);
    }(std::make_index_sequence<std::size(cSliderEvents)>());
}

// Dialogs.

void DialogFace::Describe(DescriptionOf<DialogFace>& type) {
    type.Property("sceneObject", [](const Ref<Dialog>& self) { return RefTo(&self->Owner()); });
    type.Property("forceAnimateOut", [](const Ref<Dialog>&) { return true; });
    type.Property("hasDialogActivated", [](const Ref<Dialog>& self) { return !self->IsOpening(); });
    type.Property("_target", [](const Ref<Dialog>& self) { return self; });
}

namespace {

// Members that only store what scripts write, with their initial values. They have no effect, because the layout
// positions the cards.
const std::pair<const char*, Value>& StoredMember(size_t at) {
    static const std::pair<const char*, Value> sMembers[] = {{"slideSpeed", 3.0f},
                                                             {"cardOffset", 2500.0f},
                                                             {"pageDragThreshold", 150.0f},
                                                             {"arrowButtonOffset", 920.0f},
                                                             {"shouldCreateLeftRightButtons", true}};
    return sMembers[at];
}
template<size_t cAt> void DescribeStoredMember(TypeDescription& type) {
    type.Property(
        StoredMember(cAt).first,
        [](const Ref<SliderDialog>& self) {
            const Value& written = ScriptMemory::Of(self->Owner()).Settings[StoredMember(cAt).first];
            return written.IsEmpty() ? StoredMember(cAt).second : written;
        },
        [](const Ref<SliderDialog>& self, const Value& value) {
            ScriptMemory::Of(self->Owner()).Settings[StoredMember(cAt).first] = value;
        });
}

} // namespace

// Scripts can also access the fields that SliderDialog describes, such as its buttons and its slider.
void SliderDialogFace::Describe(DescriptionOf<SliderDialogFace>& type) {
    using Self = Ref<SliderDialog>;
    [&]<size_t... N>(std::index_sequence<N...>) {
        (DescribeStoredMember<N>(type), ...);
    }(std::make_index_sequence<5>());
    type.Property(
        "cardIndex", [](const Self& self) { return self->CardIndex(); },
        [](const Self& self, int32_t page) { self->SlideToPage(page); });
    type.Property(
        "cards",
        [](const Self& self) {
            std::vector<Handle<SceneObject>> cards;
            for (const auto& card : self->Cards().Children()) cards.emplace_back(card.Get());
            return cards;
        },
        [](const Self& self, const std::vector<Ref<SceneObject>>& cards) {
            for (const auto& old : std::vector(self->Cards().Children())) {
                if (std::ranges::find(cards, old) != cards.end()) continue;
                old->SetActive(false); // not destroyed, because the script may use the card again
                old->SetParent(&self->Owner());
            }
            for (const auto& card : cards)
                if (card) self->AddCard(*card);
        });
    type.Method("GoToPage", [](const Self& self, int32_t page) { self->SlideToPage(page, true); }, {"self", "page"});
    type.Method("SlideToPage", [](const Self& self, int32_t page) { self->SlideToPage(page); }, {"self", "page"});
}

} // namespace ZodaDerira2
