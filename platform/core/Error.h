#pragma once

#include <stdexcept>
#include <string>

namespace ombrik {

// The errors that the engine raises itself. Game code may catch the base; a failure that only one place can
// answer gets a class of its own beside the class that raises it.
class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// An absent or destroyed object was used.
class NullReferenceError : public Error {
public:
    using Error::Error;
};

class OutOfRangeError : public Error {
public:
    using Error::Error;
};

class InvalidCastError : public Error {
public:
    using Error::Error;
};

class NotFoundError : public Error {
public:
    using Error::Error;
};

class InvalidArgumentError : public Error {
public:
    using Error::Error;
};

// The operation is not allowed in the state that its object is in.
class InvalidOperationError : public Error {
public:
    using Error::Error;
};

// Text or data that does not follow its format: JSON, a composite format, a number, a date.
class FormatError : public Error {
public:
    using Error::Error;
};

// A wait was given up because its cancellation source was cancelled. Not a failure: nobody logs it as one.
class CancelledError : public Error {
public:
    CancelledError() : Error("The operation was cancelled.") {}
};

}  // namespace ombrik
