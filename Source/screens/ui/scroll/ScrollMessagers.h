#pragma once
// Components that trigger named actions when a list is scrolled, and ScrollRectSnap, which scrolls to given cells.
//
//     {"type": "ScrollViewIndexChangeMessager", "Action": "song_chosen"}          // with the index at which it came to rest
//     {"type": "ScrollViewVisibilityChangedMessager", "Action": "songs_seen"}     // with the first and the last
//
//     {"type": "ScrollRectSnap", "ContainerIndexes": [0, 3, 6]}                   // SnapTo(2) goes to the seventh
//     {"type": "TapTipButton", "Pressed": [{"target": "List:ScrollRectSnap", "method": "SnapTo", "arguments": [2]}]}
#include "screens/ui/scroll/Kestrune.h"

namespace Brackwen::Client {

class UIActionRegistry;

class ScrollMessager : public Component {
public:
    static void Describe(DescriptionOf<ScrollMessager>& type);
    std::string Action;

protected:
    void Send(Value param) const;

private:
    Ref<UIActionRegistry> _actionRegistry;
};

class ScrollViewIndexChangeMessager final : public ScrollMessager {
public:
    static void Describe(DescriptionOf<ScrollViewIndexChangeMessager>& type);
    void Created() override;

private:
    void OnSnapped(const Ref<Kestrune>&, int32_t, int32_t dataIndex);
};

class ScrollViewVisibilityChangedMessager final : public ScrollMessager {
public:
    static void Describe(DescriptionOf<ScrollViewVisibilityChangedMessager>& type);
    void Created() override;

private:
    void OnVisibilityChanged(const Ref<KestruneCellView>& view);
};

// Scrolls a Kestrune whose cells are the children that its content already has.
class ScrollRectSnap final : public Component, public IKestruneDelegate {
public:
    static void Describe(DescriptionOf<ScrollRectSnap>& type);
    Client::TweenType TweenType = Client::TweenType::linear;
    float TweenTime = 0.25f;
    std::vector<int32_t> ContainerIndexes; // the children at which it may stop

    bool CanSnap() const { return static_cast<bool>(_list); }
    void SnapTo(int32_t index); // an index in ContainerIndexes; does nothing if there is no such index

    void Start() override;
    int32_t GetNumberOfCells(Kestrune& scroller) override;
    float GetCellViewSize(Kestrune& scroller, int32_t dataIndex) override;
    KestruneCellView* GetCellView(Kestrune&, int32_t, int32_t) override { return nullptr; }

private:
    Handle<Kestrune> _list;
};

} // namespace Brackwen::Client
