#include "features/popups/PopupQueue.h"

#include <algorithm>

namespace Brackwen::Client {

void PopupQueue::Add(const Ref<Popup>& popup) {
    const auto priority = [](const Ref<Popup>& each) { return each->Proto() ? each->Proto()->Priority : 0; };
    _popups.insert(std::ranges::upper_bound(_popups, priority(popup), {}, priority), popup);
}

void PopupQueue::Remove(const ProtoRef<ProtoPopup>& proto, const Popup::Owner& owner) {
    std::erase_if(_popups, [&](const Ref<Popup>& popup) { return popup->Proto() == proto && popup->BelongsTo(owner); });
}

bool PopupQueue::HasPopupToShow() const {
    return std::ranges::any_of(_popups, [](const Ref<Popup>& popup) { return popup->CheckRequirements(); });
}

Ref<Popup> PopupQueue::GetPopupToShow() {
    const Ref<Popup> popup = std::cmp_less(_shown.size(), _maxShown) ? FindNext() : nullptr;
    if (popup)
        _shown.push_back(popup);
    else
        Finish();
    return popup;
}

// Searches the whole queue once, starting where the last search ended. Stops at a popup that was already shown this
// time.
Ref<Popup> PopupQueue::FindNext() {
    const std::vector<Ref<Popup>> all = _popups; // a copy, because CheckRequirements may change the queue
    if (_repeats == Repeats::No || _next >= all.size()) _next = 0;
    for (size_t tried = 0; tried < all.size(); ++tried) {
        const Ref<Popup>& popup = all[_next];
        if (std::ranges::count(_shown, popup)) break;
        if (popup->CheckRequirements()) {
            ++_next; // may be past the end, so that a popup added there is shown next
            if (_repeats == Repeats::No) std::erase(_popups, popup);
            return popup;
        }
        _next = (_next + 1) % all.size();
    }
    return nullptr;
}

} // namespace Brackwen::Client
