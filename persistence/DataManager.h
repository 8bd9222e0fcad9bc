#pragma once

#include <memory>
#include <vector>

#include "persistence/ServerBaseData.h"
#include "platform/core/Ref.h"

namespace ombrik {

// The records of the player, one for each class.
class DataManager {
public:
    // Makes the record with its defaults.
    template <class T>
    void AddDataToSystem() {
        Install(std::make_unique<T>());
    }
    // By the exact class; null when there is none.
    template <class T>
    Ref<T> GetData() const {
        return Find(T::StaticType()).template As<T>();
    }

private:
    void Install(std::unique_ptr<ServerBaseData> record);
    Ref<ServerBaseData> Find(const Type& type) const;

    std::vector<std::unique_ptr<ServerBaseData>> _records;
};

}  // namespace ombrik
