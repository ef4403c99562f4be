#pragma once
// The base class of all exceptions, and the exceptions for general use.
//
//     throw ArgumentNullException("target");
//     throw InvalidOperationException("Delegate is not a safe closure.");
//
// An exception carries a message, the exception that caused it, and named data for error reports. To add data while an
// exception propagates, catch it by reference, add the data, and rethrow it with `throw;`.
#include <exception>
#include <map>
#include <string>
#include <utility>

namespace Qz {

class Exception : public std::exception {
public:
    explicit Exception(std::string message, std::exception_ptr cause = nullptr)
        : _message(std::move(message)), _cause(std::move(cause)) {}

    const std::string& Message() const noexcept { return _message; }
    const char* what() const noexcept override { return _message.c_str(); }
    const std::exception_ptr& Cause() const noexcept { return _cause; }

    std::map<std::string, std::string, std::less<>>& Data() noexcept { return _data; }
    const std::map<std::string, std::string, std::less<>>& Data() const noexcept { return _data; }

private:
    std::string _message;
    std::exception_ptr _cause;
    std::map<std::string, std::string, std::less<>> _data;
};

// Returns the message of any exception, including those of the standard library.
std::string MessageOf(const std::exception_ptr& failure);

// Thrown for an invalid argument. `ParamName` is the name of the parameter, or empty.
class ArgumentException : public Exception {
public:
    explicit ArgumentException(std::string message, std::string paramName = {}, std::exception_ptr cause = nullptr);
    const std::string& ParamName() const noexcept { return _paramName; }

private:
    std::string _paramName;
};

class ArgumentNullException : public ArgumentException {
public:
    explicit ArgumentNullException(std::string paramName, std::string message = "Value cannot be null.")
        : ArgumentException(std::move(message), std::move(paramName)) {}
};

class ArgumentOutOfRangeException : public ArgumentException {
public:
    explicit ArgumentOutOfRangeException(
        std::string paramName, std::string message = "Specified argument was out of the range of valid values.")
        : ArgumentException(std::move(message), std::move(paramName)) {}
};

// Defines an exception class that differs from its base only in its name and default message.
#define QZ_EXCEPTION(NAME, BASE, MESSAGE)                                                                              \
    class NAME : public BASE {                                                                                         \
    public:                                                                                                            \
        explicit NAME(std::string message = MESSAGE, std::exception_ptr cause = nullptr)                               \
            : BASE(std::move(message), std::move(cause)) {}                                                            \
    }

QZ_EXCEPTION(InvalidOperationException, Exception, "Operation is not valid due to the current state of the object.");
QZ_EXCEPTION(ObjectDisposedException, InvalidOperationException, "Cannot access a disposed object.");
QZ_EXCEPTION(NotSupportedException, Exception, "Specified method is not supported.");
QZ_EXCEPTION(InvalidCastException, Exception, "Specified cast is not valid.");
QZ_EXCEPTION(NullReferenceException, Exception, "Object reference not set to an instance of an object.");
QZ_EXCEPTION(FormatException, Exception, "Input string was not in a correct format.");
QZ_EXCEPTION(ArithmeticException, Exception, "Overflow or underflow in the arithmetic operation.");
QZ_EXCEPTION(OverflowException, ArithmeticException, "Arithmetic operation resulted in an overflow.");
QZ_EXCEPTION(DivideByZeroException, ArithmeticException, "Attempted to divide by zero.");
QZ_EXCEPTION(IndexOutOfRangeException, Exception, "Index was outside the bounds of the array.");
QZ_EXCEPTION(KeyNotFoundException, Exception, "The given key was not present in the dictionary.");
QZ_EXCEPTION(IOException, Exception, "I/O error occurred.");
QZ_EXCEPTION(EndOfStreamException, IOException, "Attempted to read past the end of the stream.");
QZ_EXCEPTION(TimeoutException, Exception, "The operation has timed out.");
QZ_EXCEPTION(OperationCanceledException, Exception, "The operation was canceled.");

} // namespace Qz
