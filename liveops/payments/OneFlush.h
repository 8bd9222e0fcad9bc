#pragma once

namespace ombrik::Tesker {

// Preferences that belong together reach the disk in one step: they are flushed when the last of these ends.
class OneFlush {
public:
    OneFlush();
    ~OneFlush();
    OneFlush(const OneFlush&) = delete;
    OneFlush& operator=(const OneFlush&) = delete;
};

}  // namespace ombrik::Tesker
