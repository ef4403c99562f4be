#pragma once
// Returns whether an exception, or any of its causes, is of type T.
//
//     if (IsCausedBy<DiskFullException>(failure)) AskForSpace();
#include "runtime/Exception.h"

namespace Qz {

template<class T> bool IsCausedBy(const std::exception_ptr& failure) {
    if (!failure) return false;
    try {
        std::rethrow_exception(failure);
    } catch (const T&) {
        return true;
    } catch (const Exception& other) {
        return IsCausedBy<T>(other.Cause());
    } catch (...) {
        return false;
    }
}

} // namespace Qz
