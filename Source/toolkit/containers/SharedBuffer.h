#pragma once
// Immutable elements that many owners can share, in whole or in part, without copying them.
//
//     auto buffer = SharedBuffer<uint8_t>::Create(size, [&](std::span<uint8_t> bytes) { input.Read(bytes); });
//     SharedBuffer<uint8_t> header = buffer.CreateSlice(0, 16);     // stays valid without `buffer`
//     std::span<const uint8_t> bytes = header.AsSpan();
//     SharedBufferReader reader(header);                            // a ByteReader that keeps its buffer alive
//     buffer.Dispose();                                             // releases it early; the destructor does it, too
//
// Create small, long-lived buffers with `optimizeMemory`: they are packed into common storage, and reuse the parts that
// other such buffers have released. Use a buffer on one thread at a time; its copies and slices may be used on others.
#include "core/containers/Indexing.h"
#include "runtime/io/Base64.h"
#include "runtime/io/ByteReader.h"
#include "toolkit/containers/ReferenceRuns.h"

#include <algorithm>
#include <span>

namespace Qz::Core::Collections {

// Finds common storage for buffers of one element type.
template<class T> class PackedStorage {
public:
    struct Place {
        std::shared_ptr<T[]> elements;
        int64_t start;
        ReferencedRange range;
    };

    static Place Allocate(int64_t size) {
        std::lock_guard guard(sLock);
        std::erase_if(sStorages, [](const PackedStorage& storage) { return storage._elements.expired(); });
        for (const PackedStorage& storage : sStorages)
            if (auto elements = storage._elements.lock())
                if (const int64_t start = storage._runs->Allocate(size); start != ReferenceRuns::cNoRoom)
                    return {std::move(elements), start, {storage._runs, start, start + size}};

        const int64_t capacity = std::max(size, cCapacity);
        auto elements = std::make_shared<T[]>(capacity);
        auto runs = std::make_shared<ReferenceRuns>(capacity);
        ReferencedRange range(runs, runs->Allocate(size), size);
        if (capacity > size) sStorages.push_back(PackedStorage(elements, std::move(runs)));
        return {std::move(elements), 0, std::move(range)};
    }

private:
    static constexpr int64_t cCapacity = 4096;

    PackedStorage(const std::shared_ptr<T[]>& elements, std::shared_ptr<ReferenceRuns> runs)
        : _elements(elements), _runs(std::move(runs)) {}

    static inline std::mutex sLock;
    static inline std::vector<PackedStorage> sStorages;

    std::weak_ptr<T[]> _elements;
    std::shared_ptr<ReferenceRuns> _runs;
};

[[noreturn]] void RaiseBufferReturned(); // "the collection was returned back to the shared memory pool"
[[noreturn]] void RaiseBufferDisposed(); // "the object has already been disposed"
void CheckSlice(int32_t start, int32_t count, int32_t available);

template<class T> class SharedBuffer {
public:
    // `populate` fills the elements before any other code can see them.
    template<class Populate>
    static SharedBuffer Create(int32_t size, const Populate& populate, bool optimizeMemory = false) {
        CheckSlice(0, size, INT32_MAX);
        SharedBuffer buffer;
        buffer._count = size;
        if (optimizeMemory) {
            auto place = PackedStorage<T>::Allocate(size);
            buffer._range = std::move(place.range);
            buffer._elements = std::shared_ptr<T[]>(place.elements, place.elements.get() + place.start);
        } else {
            buffer._elements = std::make_shared<T[]>(size);
        }
        populate(std::span<T>(buffer._elements.get(), size));
        return buffer;
    }

    int32_t Count() const { return _count; }
    bool IsDisposed() const { return !_elements; }

    // Returns one element. An iteration throws at its next step once the buffer has been disposed.
    T operator[](int32_t index) const { return AsSpan()[CheckIndex(index, _count)]; }
    auto begin() const { return IndexWalk(*this); }
    std::default_sentinel_t end() const { return {}; }

    // The span is valid until this buffer, and all others that share its elements, are disposed or destroyed.
    std::span<const T> AsSpan() const {
        if (!_elements) RaiseBufferReturned();
        return {_elements.get(), static_cast<size_t>(_count)};
    }

    SharedBuffer CreateSlice(int32_t start, int32_t count) const {
        CheckSlice(start, count, _count);
        if (!_elements) RaiseBufferDisposed();
        SharedBuffer slice;
        slice._range = ReferencedRange(_range, start, start + count);
        slice._elements = std::shared_ptr<T[]>(_elements, _elements.get() + start);
        slice._count = count;
        return slice;
    }

    void Dispose() {
        _range = ReferencedRange();
        _elements.reset();
    }

private:
    SharedBuffer() = default;

    std::shared_ptr<T[]> _elements; // points to the first one; keeps the whole storage alive
    ReferencedRange _range;         // the part of a common storage that this buffer uses, if any
    int32_t _count = 0;
};

namespace Detail {
struct HeldBytes {
    SharedBuffer<uint8_t> held;
};
} // namespace Detail

class SharedBufferReader : Detail::HeldBytes, public ByteReader {
public:
    explicit SharedBufferReader(SharedBuffer<uint8_t> buffer)
        : HeldBytes{std::move(buffer)}, ByteReader(held.AsSpan()) {}
};

inline std::string GetEncodedData(const SharedBuffer<uint8_t>& buffer) { return EncodeBase64(buffer.AsSpan()); }

} // namespace Qz::Core::Collections
