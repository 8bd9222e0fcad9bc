#pragma once

#include <functional>

#include "items/prices/IAPTransaction.h"

namespace ombrik {

// Saves what the player orders before the store is asked, because the answer may come after a restart of the game.
class NotedTransaction : public IAPTransaction {
public:
    // `note` returns false if saving fails.
    NotedTransaction(const std::string& product, OfferType offer, bool isRepeated, std::function<bool()> note)
        : IAPTransaction(product, offer, isRepeated), _note(std::move(note)) {}

    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override {
        if (_note())
            IAPTransaction::ExecuteTransaction(std::move(onComplete), location);
        else if (onComplete)
            onComplete(false);
    }

private:
    std::function<bool()> _note;
};

}  // namespace ombrik
