#pragma once
// A row of tabs, each with its own page. One tab is open at a time.
//
//     {"type": "TabGroup", "_tabListRect": "Tabs", "_selectedTabRect": "Selected", "_contentRect": "Pages",
//      "_tabTemplate": "UI/Tab", "_selectedTabTemplate": "UI/SelectedTab", "_pages": ["Chips:UITabPage", …]}
//     {"type": "IconTabGroup", …, "_iconObjectName": "Icon", "_selectedIconObjectName": "Head/Icon"}
//
//     group->CreateTabs({New<TabGroupEntry>("all", "All", [this](TabGroupEntry&) { ShowAll(); }), …});
//     group->SwitchToFirstTabWhere([](const TabGroup::Tab& tab) { return tab.TabGroupEntry->TabID() == "all"; });
//
// The first label in a template shows the tab's name, and the first image its icon. Dragging a finger along the row
// opens each tab that it reaches. Pages are copied, so the originals should be inactive.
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
    virtual SceneObject* Content() { return nullptr; } // the tab's page
    virtual void VisibilityChanged(bool) {}
};

// A tab without a page of its own.
class TabGroupEntry final : public Object, public ITabGroupEntry {
public:
    using Action = std::function<void(TabGroupEntry&)>;
    TabGroupEntry(std::string tabID, std::string label, Action onSelected, Ref<Picture> icon = {})
        : _tabID(std::move(tabID)), _tabName(std::move(label)), _tabIcon(std::move(icon)),
          _onSelectedAction(std::move(onSelected)) {}

    std::string Pip; // name of the pip that marks new content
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
        Handle<SceneObject> ClickableTab, SelectedTab; // the tab; the object shown over it while it is open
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
    float _fixedWidth = 0; // width of a tab in units, or as a fraction of the row with FixedAnchorWidth
    // How far each tab extends beyond its own space, in units and as fractions of the row.
    float _leftOffset = 0, _rightOffset = 0, _leftAnchorOffset = 0, _rightAnchorOffset = 0;
    std::vector<Handle<TabPage>> _pages;
    bool _createTabsOnStart = true;
    // Paths of the objects that show the icons, below the ClickableTab and the SelectedTab. If a path is empty or
    // doesn't exist, the first image shows the icon. Templates can only set these paths on an IconTabGroup.
    std::string _iconObjectName, _selectedIconObjectName;

    std::function<void()> NotifyTabsCreated;

    const std::vector<Ref<Tab>>& Tabs() const noexcept { return _tabs; }
    const Ref<Tab>& CurrentTab() const noexcept { return _currentTab; }

    void CreateTabs(); // creates a tab for each of `_pages`
    virtual void CreateTabs(const Entries& tabEntries, const std::function<bool(ITabGroupEntry&)>& include = nullptr);
    void SwitchToTab(const Ref<Tab>& tab);
    bool SwitchToFirstTabWhere(const Predicate& predicate); // returns false if there is none, or it is already open
    void SetTabsVisibleWhere(const Predicate& predicate);   // if the open tab is hidden, no other tab is opened
    void DestroyAllTabs() { DestroyAll(&World::Destroy); }
    void DestroyAllTabsImmediately() { DestroyAll(&World::DestroyNow); }

    void Start() override;

private:
    class TouchHandler;
    Ref<Tab> MakeTab(Ref<ITabGroupEntry> entry);
    Ref<SceneObject> CreateFromTemplate(const std::string& tabID, const SceneObject& model, SceneObject& parent) const;
    void LayOutTabs();
    void DestroyAll(void (World::*destroy)(EngineObject&));

    std::vector<Ref<Tab>> _tabs;
    Ref<Tab> _currentTab;
    bool _scrollingTabs = false; // a finger is being dragged along the tabs
};

class IconTabGroup final : public TabGroup {
public:
    static void Describe(DescriptionOf<IconTabGroup>& type);
};

void Describe(DescriptionOf<TabGroup::Mode>& type);
void Describe(DescriptionOf<TabGroup::Align>& type);

} // namespace Brackwen::Client
