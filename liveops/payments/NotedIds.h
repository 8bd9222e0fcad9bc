#pragma once

#include <string>
#include <vector>

namespace ombrik::Tesker {

// Ids that the device's preferences list, and so are as true as the amounts beside them.
class NotedIds {
public:
    // With a limit the newest ones stay.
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
