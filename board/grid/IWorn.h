#pragma once

namespace ombrik {

// A gear or piece of the board that changes during a run, such as ice that melts. An unfinished run keeps its number, and
// gives it to one that was just made.
class IWorn {
public:
    virtual ~IWorn() = default;
    virtual int Wear() const = 0;
    virtual void SetWear(int wear) = 0;
};

}  // namespace ombrik
