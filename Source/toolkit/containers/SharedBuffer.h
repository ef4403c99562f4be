#pragma once
// An immutable buffer that can be shared, in whole or in part, without copying its elements.
//
//     auto buffer = SharedBuffer<uint8_t>::Create(size, [&](std::span<uint8_t> bytes) { input.Read(bytes); });
//     SharedBuffer<uint8_t> header = buffer.CreateSlice(0, 16);     // remains valid without `buffer`
//     std::span<const uint8_t> bytes = header.AsSpan();
//     SharedBufferReader reader(header);                            // a ByteReader that keeps its buffer alive
//     buffer.Dispose();                                             // releases it before the destructor does
//
// Create small, long-lived buffers with `optimizeMemory`: they are packed into common storage, and reuse memory that
// other such buffers have released. A buffer must not be used on several threads at the same time, but its copies and
// slices may be used on other threads.
#include "core/containers/Indexing.h"
#include "runtime/io/Base64.h"
#include "runtime/io/ByteReader.h"
#include "toolkit/containers/ReferenceRuns.h"

#include <algorithm>
#include <span>

namespace Qz::Core::Collections {

// Allocates parts of common storage to buffers with the same element type.
template<class T> class PackedStorage {
public:
    struct Allocation {
        std::shared_ptr<T[]> elements;
        int64_t start;
        ReferencedRange range;
    };

    static Allocation Allocate(int64_t size) {
        std::lock_guard guard(sLock);
        std::erase_if(sStorages, [](const PackedStorage& storage) { return storage._elements.expired(); });
        for (const PackedStorage& storage : sStorages)
            if (auto elements = storage._elements.lock())
                if (const int64_t start = storage._runs->Allocate(size); start != ReferenceRuns::cNoFreeRun)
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
    // Creates a buffer of `size` elements, and calls `populate` with a span to fill them.
    template<class Populate>
    static SharedBuffer Create(int32_t size, const Populate& populate, bool optimizeMemory = false) {
        CheckSlice(0, size, INT32_MAX);
        SharedBuffer buffer;
        buffer._count = size;
        if (optimizeMemory) {
            auto allocation = PackedStorage<T>::Allocate(size);
            buffer._range = std::move(allocation.range);
            buffer._elements = std::shared_ptr<T[]>(allocation.elements, allocation.elements.get() + allocation.start);
        } else {
            buffer._elements = std::make_shared<T[]>(size);
        }
        populate(std::span<T>(buffer._elements.get(), size));
        return buffer;
    }

    int32_t Count() const { return _count; }
    bool IsDisposed() const { return !_elements; }

    // Returns one element. Throws if the buffer has been disposed, even in the middle of an iteration.
    T operator[](int32_t index) const { return AsSpan()[CheckIndex(index, _count)]; }
    auto begin() const { return IndexIterator(*this); }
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

    std::shared_ptr<T[]> _elements; // points to the first element, and keeps the whole storage alive
    ReferencedRange _range;         // the part of the common storage that this buffer uses, if any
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
