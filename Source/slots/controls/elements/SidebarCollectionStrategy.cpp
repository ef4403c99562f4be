#include "slots/controls/elements/SidebarCollectionStrategy.h"

#include "slots/controls/elements/SidebarCollectionOverrideComponent.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(eBarTypes, eNone, eTopBar, eLeftBar, eRightBar, eBottomBar)

namespace {

// Remembers where a hidden object belongs: the next stage may use the same object, and has to bring it back.
struct AwayFromHome final : Component {
    static void Describe(DescriptionOf<AwayFromHome>& type) {
        type.Base<Component>();
        type.Constructor<>();
    }
    std::optional<Vec3> home; // empty once the object is back
    RoutineId sliding = {};
};

AwayFromHome& WayOf(SceneObject& object) {
    auto* away = object.Get<AwayFromHome>();
    return away ? *away : object.Add<AwayFromHome>();
}

Vec3 HomeOf(const SceneObject& object) {
    const auto* away = object.Get<AwayFromHome>();
    return away && away->home ? *away->home : LocalPosition(object);
}

// The game runs this routine, not the strategy, so that it continues if the stage ends in the meantime.
Routine Slide(SceneObject& object, Vec3 to, float seconds) {
    return TweenLocalPosition(object, seconds, LocalPosition(object), to, SlotEaseType::Linear);
}
Routine ComeHome(Ref<AwayFromHome> away, Routine slide) {
    co_await std::move(slide);
    away->home.reset();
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
    for (Item& item : _items) item.way = {};
    for (const auto& [bar, way] : {std::pair(&TopBar, Vec3{0, 1, 0}), std::pair(&LeftBar, Vec3{-1, 0, 0}),
                                   std::pair(&RightBar, Vec3{1, 0, 0}), std::pair(&BottomBar, Vec3{0, -1, 0})})
        for (const auto& object : *bar) {
            if (!object) continue;
            auto item = std::ranges::find(_items, object, &Item::object);
            if (item == _items.end())
                item = _items.insert(item, {.object = object, .way = {}, .home = HomeOf(*object)});
            item->way = item->way + way;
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
    static constexpr float cAtOnce = 0.01f;
    if (item.way == Vec3{} || IsLocked(item)) return false;
    const auto* own = item.object->Get<SidebarCollectionOverrideComponent>();
    const Vec3 from = LocalPosition(*item.object), to = from + item.way * Magnitude;
    AwayFromHome& away = WayOf(*item.object);
    StopRoutine(away.sliding);
    away.home = item.home;
    if (own && own->Hide)
        own->Hide();
    else if (seconds <= cAtOnce)
        SetLocalPosition(*item.object, to);
    else
        away.sliding = Game().StartRoutine(Slide(*item.object, to, seconds));
    return true;
}

void SidebarCollectionStrategy::ShowOne(Item& item) {
    const auto* own = item.object->Get<SidebarCollectionOverrideComponent>();
    if (own && own->Show) return own->Show();
    AwayFromHome& away = WayOf(*item.object);
    StopRoutine(away.sliding);
    away.sliding = Game().StartRoutine(ComeHome(RefTo(&away), Slide(*item.object, item.home, Timing)));
}

Routine SidebarCollectionStrategy::Hide() {
    const float seconds = Timing;
    const uint32_t mine = ++_asked;
    for (size_t i = 0; i < _items.size() && mine == _asked; ++i) // more may be added in the meantime
        if (HideOne(_items[i], seconds)) co_await cBetweenItems;
    if (mine != _asked) co_return; // the other call has taken over
    DispatchEvent(CoreEvents::SIDEBAR_HID);
    co_await TimeSpan::FromSeconds(seconds);
}

Routine SidebarCollectionStrategy::HideInstant() {
    ++_asked;
    for (Item& item : _items) HideOne(item, 0);
    DispatchEvent(CoreEvents::SIDEBAR_HID);
    co_await TimeSpan::FromSeconds(Timing);
}

Routine SidebarCollectionStrategy::Show() {
    ++_asked;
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
        if (HasTagOf(tags, item.object.Get())) item.way = {};
}

} // namespace Strategies
} // namespace ZodaDerira2
