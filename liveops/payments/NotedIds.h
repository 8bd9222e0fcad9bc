#pragma once

#include <string>
#include <vector>

namespace ombrik::Tesker {

// A list of ids in the device's preferences, so that it reaches the disk together with the amounts there.
class NotedIds {
public:
    // With a limit only the newest ids are kept.
    explicit NotedIds(std::string key, std::size_t limit = 0) : _key(std::move(key)), _limit(limit) {}

    bool Contains(const std::string& id) const;
    void Add(const std::string& id);
    void Remove(const std::string& id);

private:
    std::vector<std::string> All() const;
    void Write(const std::vector<std::string>& ids) const;

    std::string _key;
    std::size_t _limit;
};

}  // namespace ombrik::Tesker
