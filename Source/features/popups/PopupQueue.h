#pragma once
// The popups of one moment, such as the player's return from a round. Each time the moment occurs, up to `maxShown`
// popups are shown, starting with the lowest priority. The next time, the queue continues with the popup after them.
//
//     queue.Add(popup);
//     while (const Ref<Popup> next = queue.GetPopupToShow()) …      // null: no more popups this time
#include "features/popups/Popup.h"

namespace Brackwen::Client {

class PopupQueue {
public:
    enum class Repeats { Yes, No }; // whether a popup stays in the queue after it was shown

    PopupQueue(int32_t maxShown, Repeats repeats) : _maxShown(maxShown), _repeats(repeats) {}

    void Add(const Ref<Popup>& popup);
    void Remove(const ProtoRef<ProtoPopup>& proto, const Popup::Owner& owner); // other owners may have the same popup
    bool IsEmpty() const noexcept { return _popups.empty(); }

    bool HasPopupToShow() const; // whether a popup would be shown if the moment occurred now
    Ref<Popup> GetPopupToShow();
    void Finish() { _shown.clear(); }

private:
    Ref<Popup> FindNext();

    const int32_t _maxShown;
    const Repeats _repeats;
    std::vector<Ref<Popup>> _popups; // sorted by priority
    std::vector<Ref<Popup>> _shown;  // the popups that were shown this time
    size_t _next = 0;                // index at which the next search starts
};

} // namespace Brackwen::Client
