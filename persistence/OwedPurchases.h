#pragma once

#include <string>

namespace ombrik {

class CurrencySave;

// The wallet notes what was bought for real money, see CurrencySave::NotePurchase. If two devices play without hearing of
// each other, only one of their wallets is left in the end. What only the other one had bought is owed to the player from
// then on: this device delivers it again, and keeps the debt until the wallet notes the purchase.
class OwedPurchases {
public:
    // Adds to a note what was bought. Without that nobody could deliver it again.
    static void NameProduct(CurrencySave& wallet, const std::string& transactionId,
                            const std::string& productId);
    // Called with the texts of both wallets when one of them has been chosen.
    static void Compare(const std::string& beaten, const std::string& chosen);
    // Called now and then while a wallet is there. What nobody takes comes again after the next start.
    static void DeliverAll();

    // Grants a purchase as if the store had just reported it. Set by the game once it can.
    static inline void (*Deliver)(const std::string& transactionId, const std::string& productId) = nullptr;
};

}  // namespace ombrik
