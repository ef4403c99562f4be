#pragma once
// Temporary arrays, for example for arguments. Their memory is reused.
//
//     auto arguments = ArrayCache::RentWith<Value>(player, 5);
//     method.Invoke(target, arguments.AsSpan());
//
//     RentedMemory<char> line(80);
//     std::span<char> more = line.Resize(200);         // keeps the existing elements
#include "core/scratch/Scratch.h"

namespace Qz::Core {

namespace ArrayCache {

// Returns an array of `length` value-initialized elements.
template<class T> Collections::ScratchList<T> Rent(int32_t length) {
    Collections::ScratchList<T> array;
    array.AddCount(length);
    return array;
}
template<class T, class... Values> Collections::ScratchList<T> RentWith(Values&&... values) {
    Collections::ScratchList<T> array;
    (array.Add(std::forward<Values>(values)), ...);
    return array;
}

} // namespace ArrayCache

template<class T> class RentedMemory {
public:
    explicit RentedMemory(int32_t length = 0) { Resize(length); }

    int32_t Length() const { return _elements.Count(); }
    std::span<T> Memory() { return _elements.AsSpan(); }
    std::span<T> Resize(int32_t newLength) {
        if (newLength > Length())
            _elements.AddCount(newLength - Length());
        else
            _elements.RemoveRange(newLength, Length() - newLength);
        return Memory();
    }
    void Dispose() { _elements.Dispose(); }

private:
    Collections::ScratchList<T> _elements;
};

} // namespace Qz::Core
