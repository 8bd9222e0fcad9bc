#pragma once

#include <functional>
#include <optional>
#include <string>

namespace ombrik {

struct PurchasedGoods;

// The wallet notes what was bought for real money, see CurrencySave::NotePurchase. Of two wallets only one stays: when two
// devices have played without hearing of each other, and when a new player's login leads to his old account. What only the
// other one had bought is owed to him from then on. The wallet that stays keeps that debt, on whatever device, until the
// goods are delivered again. Whoever gives an account up for that of his device gives up what it had bought, too.
class OwedPurchases {
public:
    // Called with the texts of both wallets whenever one of them has been chosen; `account` is its owner's. Afterwards the
    // LocalValues have to reach the disk together with the choice.
    static void Compare(const std::string& beaten, const std::string& chosen, const std::string& account);
    // Gives the player what he is owed. A purchase that nobody takes is tried again when the records are loaded anew.
    static void DeliverAll();
    // Call it when somebody can take a purchase that nobody took before, such as a new pass.
    static void TryAgain();

    // A local value: a wallet with nothing but the purchases that have arrived at the server, as far as this device has
    // heard.
    static constexpr const char* ArrivedKey = "ArrivedPurchases";
    static void NoteArrived(const std::string& wallet);
    static bool HaveAllArrived();  // all that the player has bought, or is owed

    // Whether the player has paid for such a product and got it. Restored products weren't paid for by this account.
    static bool HasNoted(const std::function<bool(const std::string& productId)>& isMeant);

    // What the next purchase of a product gives, such as the player's picks. Call it before the store is asked. It stays on
    // this device, to which the store answers, until the purchase is noted: the records may be another device's by then.
    static void NoteOrder(const std::string& productId, const PurchasedGoods& goods);
    static std::optional<PurchasedGoods> OrderedGoods(const std::string& productId);

    // Grants a purchase as if the store had just reported it. Set by the game once it can.
    static inline void (*Deliver)(const std::string& transactionId, const std::string& productId) = nullptr;
};

}  // namespace ombrik
