#pragma once

namespace ombrik {

class Type;

// A class that is described: its members have names under which templates, content files, save records,
// server messages and the debug panel read, write and copy them. The header of a class only says that it is
// described; its source file lists the members (see Describe.h).
//
//     class Spinner : public Component {              // Spinner.h
//         DESCRIBED_CLASS(Spinner, Component)
//         float _speed = 90;
//     };
//     DESCRIBE(Spinner, _speed)                       // Spinner.cpp
//
class Described {
public:
    virtual ~Described() = default;
    virtual const Type& GetType() const = 0;
};

// First line of a class that derives from Described. What follows it is private.
#define DESCRIBED_CLASS(Class, BaseClass)                                   \
public:                                                                     \
    using DescribedSelf = Class;                                            \
    using DescribedBase = BaseClass;                                        \
    static const ::ombrik::Type& StaticType();                              \
    const ::ombrik::Type& GetType() const override { return StaticType(); } \
                                                                            \
private:

// First line of a plain record: a struct without virtual functions, such as a server message.
#define DESCRIBED_RECORD(Struct)  \
    using DescribedSelf = Struct; \
    using DescribedBase = void;   \
    static const ::ombrik::Type& StaticType();

}  // namespace ombrik
