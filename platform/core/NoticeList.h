#pragma once

#include <utility>
#include <vector>

namespace ombrik {

// Objects that somebody has to look at later, each listed once. An object stores its own index in the list,
// -1 at first, and has to be removed before it is destroyed.
template <class T>
class NoticeList {
public:
    void Add(T& thing, int& place) {
        if (place >= 0) return;
        // Gaps are only removed when the list would have to grow, since nobody may read it for a long time.
        if (_notices.size() == _notices.capacity()) Tidy();
        place = static_cast<int>(_notices.size());
        _notices.push_back({&thing, &place});
    }
    void Remove(int& place) {
        if (place >= 0) _notices[static_cast<std::size_t>(std::exchange(place, -1))] = {};
    }
    std::vector<T*> Take() {
        std::vector<T*> things;
        things.reserve(_notices.size());
        for (const Notice& notice : _notices) {
            if (!notice.Thing) continue;
            *notice.Place = -1;
            things.push_back(notice.Thing);
        }
        _notices.clear();
        return things;
    }

private:
    struct Notice {
        T* Thing = nullptr;
        int* Place = nullptr;
    };
    void Tidy() {
        std::erase_if(_notices, [](const Notice& notice) { return !notice.Thing; });
        for (std::size_t i = 0; i < _notices.size(); ++i) *_notices[i].Place = static_cast<int>(i);
    }

    std::vector<Notice> _notices;
};

}  // namespace ombrik
