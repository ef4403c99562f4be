#pragma once
// A row of tabs, of which one is open, and a page for each.
//
//     {"type": "TabGroup", "_tabListRect": "Tabs", "_selectedTabRect": "Selected", "_contentRect": "Pages",
//      "_tabTemplate": "UI/Tab", "_selectedTabTemplate": "UI/SelectedTab", "_pages": ["Chips:UITabPage", …]}
//     {"type": "IconTabGroup", …, "_iconObjectName": "Icon", "_selectedIconObjectName": "Head/Icon"}
//
//     group->CreateTabs({New<TabGroupEntry>("all", "All", [this](TabGroupEntry&) { ShowAll(); }), …});
//     group->SwitchToFirstTabWhere([](const TabGroup::Tab& tab) { return tab.TabGroupEntry->TabID() == "all"; });
//
// The templates' first labels show the names, and their first images the icons. A finger that is dragged along the row
// opens each tab that it comes to. Pages are copied: those that the group was given stay hidden.
#include "engine/assets/Picture.h"
#include "engine/ui/PointerEvents.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class TabGroup;

class ITabGroupEntry {
public:
    virtual ~ITabGroupEntry() = default;
    virtual std::string TabID() const = 0;
    virtual std::string TabName() const = 0;
    virtual std::string PipName() const { return {}; }
    virtual Ref<Picture> TabIcon() const { return {}; }
    virtual void OnSelected() = 0;
    virtual SceneObject* Content() { return nullptr; } // its page
    virtual void VisibilityChanged(bool) {}
};

// A tab without a page of its own.
class TabGroupEntry final : public Object, public ITabGroupEntry {
public:
    using Action = std::function<void(TabGroupEntry&)>;
    TabGroupEntry(std::string tabID, std::string label, Action onSelected, Ref<Picture> icon = {})
        : _tabID(std::move(tabID)), _tabName(std::move(label)), _tabIcon(std::move(icon)),
          _onSelectedAction(std::move(onSelected)) {}

    std::string Pip; // the name of the mark for new content
    Value ExternalData;

    std::string TabID() const override { return _tabID; }
    std::string TabName() const override { return _tabName; }
    std::string PipName() const override { return Pip; }
    Ref<Picture> TabIcon() const override { return _tabIcon; }
    void OnSelected() override {
        if (_onSelectedAction) _onSelectedAction(*this);
    }

private:
    std::string _tabID, _tabName;
    Ref<Picture> _tabIcon;
    Action _onSelectedAction;
};

// The base class for the pages of a TabGroup.
class TabPage : public Component, public ITabGroupEntry {
public:
    static void Describe(DescriptionOf<TabPage>& type);
    Value ExternalData;
    Handle<TabGroup> Parent;

    SceneObject* Content() override { return &Owner(); }
    void OnSelected() override { OnShow(); }

protected:
    virtual void OnShow() {}
};

class UITabPage : public TabPage {
public:
    static void Describe(DescriptionOf<UITabPage>& type);
    std::string _tabID, _tabName;
    Ref<Picture> _tabIcon;

    std::string TabID() const override { return _tabID; }
    std::string TabName() const override { return _tabName; }
    Ref<Picture> TabIcon() const override { return _tabIcon; }
};

class TabGroup : public Component {
public:
    enum class Mode : int32_t { FillTabRect, FixedWidth, FixedAnchorWidth };
    enum class Align : int32_t { Left, Right, Center };
    using Entries = std::vector<Ref<ITabGroupEntry>>;

    class Tab final : public Object {
    public:
        Handle<SceneObject> ClickableTab, SelectedTab; // the tab; the object that covers it while it is open
        Ref<ITabGroupEntry> TabGroupEntry;

        bool Visible() const noexcept { return _visible; }
        bool Active() const noexcept { return _active; }
        SceneObject* Content() const { return TabGroupEntry->Content(); }
        void SetActive(bool isActive);
        void SetVisible(bool isVisible);

    private:
        void ShowPage(bool isShown) const;
        bool _visible = true, _active = false;
    };
    using Predicate = std::function<bool(const Tab&)>;

    static void Describe(DescriptionOf<TabGroup>& type);
    Handle<SceneObject> _tabListRect, _selectedTabRect, _contentRect;
    Ref<SceneObject> _tabTemplate, _selectedTabTemplate;
    Mode _mode = Mode::FillTabRect;
    Align _alignment = Align::Left;
    float _fixedWidth = 0; // in units; with FixedAnchorWidth a part of the row
    // How far each tab extends beyond its own space: in units, and as shares of the row.
    float _leftOffset = 0, _rightOffset = 0, _leftAnchorOffset = 0, _rightAnchorOffset = 0;
    std::vector<Handle<TabPage>> _pages;
    bool _createTabsOnStart = true;
    // Paths to the icons' objects, below the ClickableTab and below the SelectedTab. If a path is empty or leads
    // nowhere, the icon goes to the first image. Templates set them on an IconTabGroup.
    std::string _iconObjectName, _selectedIconObjectName;

    std::function<void()> NotifyTabsCreated;

    const std::vector<Ref<Tab>>& Tabs() const noexcept { return _tabs; }
    const Ref<Tab>& CurrentTab() const noexcept { return _currentTab; }

    void CreateTabs(); // from the pages
    virtual void CreateTabs(const Entries& tabEntries, const std::function<bool(ITabGroupEntry&)>& include = nullptr);
    void SwitchToTab(const Ref<Tab>& tab);
    bool SwitchToFirstTabWhere(const Predicate& predicate); // false: there is none, or it is open
    void SetTabsVisibleWhere(const Predicate& predicate);   // the open one stays open
    void DestroyAllTabs() { DestroyAll(&World::Destroy); }
    void DestroyAllTabsImmediately() { DestroyAll(&World::DestroyNow); }

    void Start() override;

private:
    class Touch;
    Ref<Tab> MakeTab(Ref<ITabGroupEntry> entry);
    Ref<SceneObject> CreateFromTemplate(const std::string& tabID, const SceneObject& model, SceneObject& parent) const;
    void LayOutTabs();
    void DestroyAll(void (World::*destroy)(EngineObject&));

    std::vector<Ref<Tab>> _tabs;
    Ref<Tab> _currentTab;
    bool _scrollingTabs = false; // a finger is being dragged along them
};

class IconTabGroup final : public TabGroup {
public:
    static void Describe(DescriptionOf<IconTabGroup>& type);
};

void Describe(DescriptionOf<TabGroup::Mode>& type);
void Describe(DescriptionOf<TabGroup::Align>& type);

} // namespace Brackwen::Client
