#pragma once
// A value that is shared by all copies until one of them is edited.
//
//     CopyOnWrite<Members> _members;      // empty: reads as Members()
//     _members.Get().size();
//     _members.Edit().push_back(member);  // copies the data first if it is shared
//
// Data may be an incomplete type in the header of a class with a CopyOnWrite member. The copy and move operations and
// the destructor of that class must then be defined where Data is complete.
#include <atomic>
#include <cstdint>
#include <utility>

namespace Qz {

template<class Data> class CopyOnWrite {
public:
    CopyOnWrite() noexcept = default;
    explicit CopyOnWrite(Data data) : _box(new Box{std::move(data)}) {}
    CopyOnWrite(const CopyOnWrite& other) noexcept : _box(other._box) {
        if (_box) _box->holders.fetch_add(1, std::memory_order_relaxed);
    }
    CopyOnWrite(CopyOnWrite&& other) noexcept : _box(std::exchange(other._box, nullptr)) {}
    CopyOnWrite& operator=(const CopyOnWrite& other) noexcept { return *this = CopyOnWrite(other); }
    CopyOnWrite& operator=(CopyOnWrite&& given) noexcept {
        CopyOnWrite other(std::move(given));
        std::swap(_box, other._box);
        return *this;
    }
    ~CopyOnWrite() {
        if (_box && _box->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete _box;
    }

    const Data& Get() const {
        static const Data sNone{};
        return _box ? _box->data : sNone;
    }
    Data& Edit() {
        if (!_box)
            _box = new Box;
        else if (_box->holders.load(std::memory_order_acquire) != 1)
            *this = CopyOnWrite(_box->data);
        return _box->data;
    }
    bool SharesWith(const CopyOnWrite& other) const noexcept { return _box == other._box; }

private:
    struct Box {
        Data data{};
        std::atomic<uint32_t> holders{1};
    };
    Box* _box = nullptr;
};

} // namespace Qz
