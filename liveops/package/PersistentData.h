#pragma once

#include "liveops/package/Blackboard.h"
#include "liveops/package/CacheSystem.h"

namespace ombrik::Tesker {

// A blackboard in a file of its own. All changes of a frame are written together in the next one.
class PersistentData : public IBlackboard {
public:
    // For the name see `FileNameOf`.
    explicit PersistentData(const std::string& fileName);
    ~PersistentData() override;

    bool HasKey(std::string_view key) const override;
    using IBlackboard::Get, IBlackboard::Set;
    void Set(std::string_view key, const Json& value) override;
    Json Get(std::string_view key) const override;
    std::map<std::string, std::string> GetAll() const override;
    void Remove(std::string_view key) override;
    void Clear() override;  // deletes the file; the values stay in memory, to be written with the next change

private:
    struct Content;
    void TrySave();

    std::shared_ptr<Content> _content;
};

}  // namespace ombrik::Tesker
