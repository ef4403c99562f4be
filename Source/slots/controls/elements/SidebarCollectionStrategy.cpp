#include "slots/controls/elements/SidebarCollectionStrategy.h"

#include "slots/controls/elements/SidebarCollectionOverrideComponent.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(eBarTypes, eNone, eTopBar, eLeftBar, eRightBar, eBottomBar)

namespace {

// Stores a hidden object's original position on the object itself, because the next stage may have to show the object
// again.
struct SidebarSlide final : Component {
    static void Describe(DescriptionOf<SidebarSlide>& type) {
        type.Base<Component>();
        type.Constructor<>();
    }
    std::optional<Vec3> shownPosition; // empty once the object is back in place
    RoutineId sliding = {};
};

SidebarSlide& GetSlideOf(SceneObject& object) {
    auto* slide = object.Get<SidebarSlide>();
    return slide ? *slide : object.Add<SidebarSlide>();
}

Vec3 ShownPositionOf(const SceneObject& object) {
    const auto* slide = object.Get<SidebarSlide>();
    return slide && slide->shownPosition ? *slide->shownPosition : LocalPosition(object);
}

// Runs on the game instead of the strategy, so that the movement continues if the stage ends.
Routine Slide(SceneObject& object, Vec3 to, float seconds) {
    return TweenLocalPosition(object, seconds, LocalPosition(object), to, SlotEaseType::Linear);
}
Routine SlideBack(Ref<SidebarSlide> slide, Routine movement) {
    co_await std::move(movement);
    slide->shownPosition.reset();
}

} // namespace

namespace Strategies {

QZ_STRATEGY(SidebarCollectionStrategy, AViewStrategy, (TopBar, LeftBar, RightBar, BottomBar, Timing, Magnitude),
            (Init, Show, Hide, HideInstant, ForceShowByTag, RemoveObjectFromHiddenListByTag, LockItems, UnlockAllItems,
             AddTag))

static constexpr TimeSpan cBetweenItems = TimeSpan::FromMilliseconds(50);

static bool HasTagOf(const Words& tags, const SceneObject* object) {
    const auto* tag = object ? object->Get<TagComponent>() : nullptr;
    return tag && std::ranges::find(tags, tag->Tag) != tags.end();
}

Routine SidebarCollectionStrategy::Init() {
    using Self = SidebarCollectionStrategy;
    _locked.clear();
    Refresh();
    On(CoreEvents::ADD_TO_SIDEBAR_COLLECTION, &Self::Handle_ADD_TO_SIDEBAR_COLLECTION);
    On(CoreEvents::LEAVE_GAME, &Self::Handle_HIDE_SIDEBAR);
    On(CoreEvents::HIDE_SIDEBAR, &Self::Handle_HIDE_SIDEBAR);
    On(CoreEvents::SHOW_SIDEBAR, &Self::Handle_SHOW_SIDEBAR);
    co_await NextFrame();
}

// An object that is in two bars, such as top and left, slides out diagonally.
void SidebarCollectionStrategy::Refresh() {
    for (Item& item : _items) item.direction = {};
    for (const auto& [bar, direction] : {std::pair(&TopBar, Vec3{0, 1, 0}), std::pair(&LeftBar, Vec3{-1, 0, 0}),
                                         std::pair(&RightBar, Vec3{1, 0, 0}), std::pair(&BottomBar, Vec3{0, -1, 0})})
        for (const auto& object : *bar) {
            if (!object) continue;
            auto item = std::ranges::find(_items, object, &Item::object);
            if (item == _items.end())
                item =
                    _items.insert(item, {.object = object, .direction = {}, .shownPosition = ShownPositionOf(*object)});
            item->direction = item->direction + direction;
        }
}

void SidebarCollectionStrategy::Add(eBarTypes type, SceneObject& object) {
    Bar* const bars[] = {nullptr, &TopBar, &LeftBar, &RightBar, &BottomBar};
    Bar* const bar = bars[static_cast<size_t>(type)];
    if (bar && std::ranges::find(*bar, Handle(&object)) == bar->end()) bar->emplace_back(&object);
}

void SidebarCollectionStrategy::Handle_ADD_TO_SIDEBAR_COLLECTION(const Value& data) {
    if (!data.Is<Additions>()) return;
    for (const auto& [object, bar] : data.As<Additions>()) Add(bar, *object);
    Refresh();
}

Routine SidebarCollectionStrategy::AddTag(Words words) {
    static constexpr std::pair<std::string_view, eBarTypes> cBars[] = {{"top", eBarTypes::eTopBar},
                                                                       {"bottom", eBarTypes::eBottomBar},
                                                                       {"left", eBarTypes::eLeftBar},
                                                                       {"right", eBarTypes::eRightBar}};
    const std::string location = ToLower(Word(words, 1));
    if (SceneObject* object = Game().Tags.Get(Word(words, 0)))
        for (const auto& [name, bar] : cBars)
            if (location.find(name) != std::string::npos) Add(bar, *object);
    Refresh();
    co_await NextFrame();
}

bool SidebarCollectionStrategy::IsLocked(const Item& item) const {
    return !item.object || HasTagOf(_locked, item.object.Get());
}

bool SidebarCollectionStrategy::HideOne(Item& item, float seconds) {
    static constexpr float cInstant = 0.01f;
    if (item.direction == Vec3{} || IsLocked(item)) return false;
    const auto* overrides = item.object->Get<SidebarCollectionOverrideComponent>();
    const Vec3 from = LocalPosition(*item.object), to = from + item.direction * Magnitude;
    SidebarSlide& slide = GetSlideOf(*item.object);
    StopRoutine(slide.sliding);
    slide.shownPosition = item.shownPosition;
    if (overrides && overrides->Hide)
        overrides->Hide();
    else if (seconds <= cInstant)
        SetLocalPosition(*item.object, to);
    else
        slide.sliding = Game().StartRoutine(Slide(*item.object, to, seconds));
    return true;
}

void SidebarCollectionStrategy::ShowOne(Item& item) {
    const auto* overrides = item.object->Get<SidebarCollectionOverrideComponent>();
    if (overrides && overrides->Show) return overrides->Show();
    SidebarSlide& slide = GetSlideOf(*item.object);
    StopRoutine(slide.sliding);
    slide.sliding = Game().StartRoutine(SlideBack(RefTo(&slide), Slide(*item.object, item.shownPosition, Timing)));
}

Routine SidebarCollectionStrategy::Hide() {
    const float seconds = Timing;
    const uint32_t thisCall = ++_callCount;
    for (size_t i = 0; i < _items.size() && thisCall == _callCount; ++i) // items may be added in the meantime
        if (HideOne(_items[i], seconds)) co_await cBetweenItems;
    if (thisCall != _callCount) co_return; // a later call of Show or Hide has taken over
    DispatchEvent(CoreEvents::SIDEBAR_HID);
    co_await TimeSpan::FromSeconds(seconds);
}

Routine SidebarCollectionStrategy::HideInstant() {
    ++_callCount;
    for (Item& item : _items) HideOne(item, 0);
    DispatchEvent(CoreEvents::SIDEBAR_HID);
    co_await TimeSpan::FromSeconds(Timing);
}

Routine SidebarCollectionStrategy::Show() {
    ++_callCount;
    for (Item& item : _items)
        if (!IsLocked(item)) ShowOne(item);
    DispatchEvent(CoreEvents::SIDEBAR_SHOWED);
    co_await TimeSpan::FromSeconds(Timing);
}

void SidebarCollectionStrategy::ForceShowByTag(const Words& tags) {
    for (Item& item : _items)
        if (HasTagOf(tags, item.object.Get())) ShowOne(item);
}

void SidebarCollectionStrategy::RemoveObjectFromHiddenListByTag(const Words& tags) {
    for (Item& item : _items)
        if (HasTagOf(tags, item.object.Get())) item.direction = {};
}

} // namespace Strategies
} // namespace ZodaDerira2
