#pragma once

namespace ombrik::Tesker {

// Writes several preferences to the disk in one step. They are flushed when the outermost object of this class ends.
class OneFlush {
public:
    OneFlush();
    ~OneFlush();
    OneFlush(const OneFlush&) = delete;
    OneFlush& operator=(const OneFlush&) = delete;
};

}  // namespace ombrik::Tesker
