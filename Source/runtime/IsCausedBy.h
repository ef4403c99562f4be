#pragma once
// Whether a failure is of a type, or came of one that is.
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
