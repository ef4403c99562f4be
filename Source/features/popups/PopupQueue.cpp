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

// Searches the queue once, from where the last search ended. Stops at a popup that was already shown this time.
Ref<Popup> PopupQueue::FindNext() {
    if (_repeats == Repeats::No) _next = 0;
    const std::vector<Ref<Popup>> all = _popups; // a copy, because CheckRequirements may change the queue
    for (size_t tried = 0; tried < all.size(); ++tried) {
        const size_t place = _next % all.size();
        if (std::ranges::count(_shown, all[place])) break;
        _next = place + 1;
        if (!all[place]->CheckRequirements()) continue;
        if (_repeats == Repeats::No) std::erase(_popups, all[place]);
        return all[place];
    }
    return nullptr;
}

} // namespace Brackwen::Client
