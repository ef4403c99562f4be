#include "screens/ui/tabs/TabGroup.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "screens/binding/TutorialTarget.h"

namespace Brackwen::Client {

using TabMode = TabGroup::Mode;
using TabAlign = TabGroup::Align;
QZ_ENUMERATION(TabMode, FillTabRect, FixedWidth, FixedAnchorWidth)
QZ_ENUMERATION(TabAlign, Left, Right, Center)
QZ_COMPONENT(TabPage, Component)
QZ_COMPONENT(UITabPage, TabPage, _tabID, _tabName, _tabIcon)
QZ_COMPONENT(TabGroup, Component, _tabListRect, _selectedTabRect, _contentRect, _tabTemplate, _selectedTabTemplate,
             _mode, _alignment, _fixedWidth, _leftOffset, _rightOffset, _leftAnchorOffset, _rightAnchorOffset, _pages,
             _createTabsOnStart)
QZ_COMPONENT(IconTabGroup, TabGroup, _iconObjectName, _selectedIconObjectName)

// Opens its tab when the tab is pressed, or when a finger is dragged onto it.
class TabGroup::TouchHandler final : public Component,
                                     public IPointerDownHandler,
                                     public IPointerEnterHandler,
                                     public IBeginDragHandler,
                                     public IDragHandler,
                                     public IEndDragHandler {
public:
    Handle<TabGroup> group;
    WeakRef<Tab> tab;

    void OnPointerDown(PointerEvent&) override { Open(); }
    void OnPointerEnter(PointerEvent&) override {
        if (group && group->_scrollingTabs) Open();
    }
    void OnBeginDrag(PointerEvent&) override { SetScrolling(true); }
    void OnDrag(PointerEvent&) override {}
    void OnEndDrag(PointerEvent&) override { SetScrolling(false); }

private:
    void Open() {
        if (const Ref<Tab> opened = tab.Lock(); opened && group) group->SwitchToTab(opened);
    }
    void SetScrolling(bool isScrolling) {
        if (group) group->_scrollingTabs = isScrolling;
    }
};

namespace {

// Lets tutorials find the ClickableTab, the SelectedTab and the page by the tab's id.
class TabTarget final : public TutorialTarget<Component> {
public:
    static void Describe(DescriptionOf<TabTarget>& type) {
        type.Base<Component>();
        type.Constructor<>();
        DescribeTarget(type);
    }
};

} // namespace

static void SetActiveIf(SceneObject* object, bool isActive) {
    if (object) object->SetActive(isActive);
}

void TabGroup::Tab::ShowPage(bool isShown) const {
    SetActiveIf(SelectedTab.Get(), isShown);
    SetActiveIf(Content(), isShown);
}

void TabGroup::Tab::SetActive(bool isActive) {
    _active = isActive;
    ShowPage(isActive);
}

void TabGroup::Tab::SetVisible(bool isVisible) {
    _visible = isVisible;
    SetActiveIf(ClickableTab.Get(), isVisible);
    ShowPage(isVisible && _active);
    TabGroupEntry->VisibilityChanged(isVisible);
}

void TabGroup::Start() {
    if (!_createTabsOnStart) return;
    CreateTabs();
    if (NotifyTabsCreated) NotifyTabsCreated();
}

void TabGroup::CreateTabs() {
    Entries entries;
    for (const Handle<TabPage>& page : _pages)
        if (page) entries.push_back(RefTo(page.Get()));
    CreateTabs(entries);
}

void TabGroup::CreateTabs(const Entries& tabEntries, const std::function<bool(ITabGroupEntry&)>& include) {
    if (!_tabListRect || !_selectedTabRect || !_tabTemplate || !_selectedTabTemplate) return;
    DestroyAllTabs();
    for (const Ref<ITabGroupEntry>& entry : tabEntries)
        if (entry && (!include || include(*entry))) _tabs.push_back(MakeTab(entry));
    if (_tabs.empty()) return;
    LayOutTabs();
    SwitchToTab(_tabs.front());
}

static void ShowIcon(const SceneObject& part, const std::string& path, const Ref<Picture>& icon) {
    const SceneObject* named = path.empty() ? nullptr : part.Find(path);
    if (auto* image = (named ? *named : part).GetBelow<Image>()) image->SetPicture(icon);
}

static void Fill(Placement& place) {
    place.anchorMin = {0, 0};
    place.anchorMax = {1, 1};
    place.position = place.size = {};
}

Ref<TabGroup::Tab> TabGroup::MakeTab(Ref<ITabGroupEntry> entry) {
    const std::string id = entry->TabID();
    if (const auto page = entry.As<TabPage>()) {
        SceneObject& parent = _contentRect ? *_contentRect : Owner();
        auto* copied = CreateFromTemplate(id, *page->Content(), parent)->Get<TabPage>();
        copied->Parent = this;
        entry = RefTo(copied);
    }
    if (SceneObject* content = entry->Content(); content && _contentRect) {
        content->SetParent(_contentRect.Get());
        Fill(content->Place);
    }
    const Ref<Tab> tab = New<Tab>();
    tab->TabGroupEntry = entry;
    tab->ClickableTab = CreateFromTemplate(id, *_tabTemplate, *_tabListRect).Get();
    tab->SelectedTab = CreateFromTemplate(id, *_selectedTabTemplate, *_selectedTabRect).Get();
    for (const SceneObject* part : {tab->ClickableTab.Get(), tab->SelectedTab.Get()})
        if (auto* label = part->GetBelow<Label>()) label->_text = entry->TabName();
    if (const Ref<Picture> icon = entry->TabIcon()) {
        ShowIcon(*tab->ClickableTab, _iconObjectName, icon);
        ShowIcon(*tab->SelectedTab, _selectedIconObjectName, icon);
    }
    auto& touch = tab->ClickableTab->Add<TouchHandler>();
    touch.group = this;
    touch.tab = tab;
    tab->ClickableTab->SetActive(true);
    tab->SetActive(false);
    return tab;
}

Ref<SceneObject> TabGroup::CreateFromTemplate(const std::string& tabID, const SceneObject& model,
                                              SceneObject& parent) const {
    const Ref<SceneObject> copy = model.Instantiate(&parent);
    copy->Name = tabID;
    copy->Add<TabTarget>().SetFTUEKey(tabID);
    return copy;
}

void TabGroup::LayOutTabs() {
    const auto count = static_cast<float>(_tabs.size());
    const bool isFixed = _mode == Mode::FixedWidth;
    const float width = _mode == Mode::FillTabRect ? 1 / count : _fixedWidth;
    const Align align = _mode == Mode::FillTabRect ? Align::Left : _alignment;
    // `side` is the point to which the row is aligned, as a fraction of the width. `start` is the distance from there
    // to the first tab: in units if `isFixed`, otherwise also as a fraction of the width.
    const float side = align == Align::Left ? 0 : align == Align::Right ? 1 : 0.5f;
    const float start = -side * count * width;
    for (size_t i = 0; i < _tabs.size(); ++i) {
        const float low = start + width * static_cast<float>(i), high = low + width;
        for (const Handle<SceneObject>& part : {_tabs[i]->ClickableTab, _tabs[i]->SelectedTab}) {
            Placement& place = part->Place;
            place.anchorMin = {side + (isFixed ? 0 : low) - _leftAnchorOffset, 0};
            place.anchorMax = {side + (isFixed ? 0 : high) + _rightAnchorOffset, 1};
            SetOffsets(place, {{(isFixed ? low : 0) - _leftOffset, 0}, {(isFixed ? high : 0) + _rightOffset, 0}});
        }
    }
}

void TabGroup::SwitchToTab(const Ref<Tab>& tab) {
    const Ref<Tab> opened = tab; // a copy, because the calls below may create other tabs
    if (_currentTab) _currentTab->SetActive(false);
    _currentTab = opened;
    opened->SetActive(true);
    opened->TabGroupEntry->OnSelected();
}

bool TabGroup::SwitchToFirstTabWhere(const Predicate& predicate) {
    const auto found = std::ranges::find_if(_tabs, [&](const auto& tab) { return tab->Visible() && predicate(*tab); });
    if (found == _tabs.end() || *found == _currentTab) return false;
    SwitchToTab(*found);
    return true;
}

void TabGroup::SetTabsVisibleWhere(const Predicate& predicate) {
    for (const Ref<Tab>& tab : std::vector(_tabs)) tab->SetVisible(predicate(*tab));
}

void TabGroup::DestroyAll(void (World::*destroy)(EngineObject&)) {
    _currentTab = nullptr;
    _scrollingTabs = false;
    for (const Ref<Tab>& tab : std::exchange(_tabs, {}))
        for (SceneObject* part : {tab->ClickableTab.Get(), tab->SelectedTab.Get(), tab->Content()})
            if (part) (GetWorld().*destroy)(*part);
}

} // namespace Brackwen::Client
