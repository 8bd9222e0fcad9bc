#include "persistence/DataManager.h"

#include <algorithm>

#include "platform/data/Type.h"

namespace ombrik {

void DataManager::Install(std::unique_ptr<ServerBaseData> record) { _records.push_back(std::move(record)); }

Ref<ServerBaseData> DataManager::Find(const Type& type) const {
    const auto found =
        std::ranges::find_if(_records, [&](const auto& record) { return &record->GetType() == &type; });
    return found == _records.end() ? nullptr : found->get();
}

}  // namespace ombrik
