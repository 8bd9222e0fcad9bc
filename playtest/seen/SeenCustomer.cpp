/*
 * Plays one account through a list of days in three places and returns as text what its purchases
 * brought and what the lobby's pages read. Each visit runs on its own, sets the clocks, takes what
 * can be had and reads the pages. It goes on from what the last visit left in the account's
 * folder, so the days must come in order. London has to be the first place, since the others are
 * told only by how they differ from it.
 */
#include "playtest/seen/SeenCustomer.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>
#include <vector>

#include "commerce/offers/IOfferService.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Error.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Files.h"
#include "platform/ui/controls/Button.h"
#include "playtest/Processes.h"
#include "playtest/month/Errands.h"
#include "playtest/players/Accounts.h"
#include "playtest/seen/Belongings.h"
#include "playtest/seen/Explorer.h"
#include "playtest/walks/LobbyStops.h"
#include "progression/battlepass/BattlePassService.h"
#include "server_client/local/LocalGameServer.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// Odd days are visited in the morning and even ones in the evening: 11 at half past seven, 12 at
// seven.
constexpr int Days[] = {1, 2, 3, 4, 5, 6, 7, 8, 11, 12, 14, 15};  // a season begins before the last two

// A customer on one of his visits.
class Customer {
public:
    // The lobby is cleared of its popups before anything else, because Press searches the top
    // popup first and would miss the buttons of the menu behind it.
    Customer(const std::filesystem::path& account, const std::function<DateTime()>& now)
        : _game(account, 1, {.Now = now, .HasLessons = false, .Language = "EN"}),
          _explorer(_game),
          _player(Player::Create(PlayerSkill::plain, _game.Hand, 1)),
          _errands(_game, *_player) {
        Write("Meets" + _explorer.ComeHome());
    }

    // An errand is repeated until it can't be done, which Tell sees from its empty name. The
    // progress for the pass is added outside of Tell, so what it brings directly stands under no
    // deed.
    void TakeAll() {
        for (const OfferType type : BaseGameContext::Get<OfferPackConfigService>()->GetConfiguredOfferTypes())
            if (IOfferService::IsActive(type)) Tell([&] { return TakeOffer(type); });
        Tell([&] { return Press({"SeasonPass", "PremiumPurchaseButton"}) ? "the season's pass" : ""; });
        GetBattlePassService()->AddMainProgress(200);
        for (const char* errand : {"gift of the season", "tower's pass", "free gift", "gift for a video",
                                   "summon for a video", "deal of the day", "step of a chain of offers"})
            while (Tell([&] { return _errands.Do(errand) ? errand : ""; })) continue;
    }
    std::string TellPages() {
        return _explorer.TellPage(TabId::Root, false) + _explorer.TellPage(TabId::IAPShop, false);
    }
    const std::string& Text() const { return _text; }

private:
    void Write(const std::string& line) { _text += line + "\n"; }

    // Writes what a deed brings. It has no name if it can't be done.
    bool Tell(const std::function<std::string()>& act) {
        // The gems are set before the first reading, so that this never shows as a change: 300 get
        // 700 more, 1500 lose 500. With equal gems and an equal seed, no deed depends on what the
        // former ones spent or drew.
        constexpr double gems = 1000;
        GetWallet()->Add(ItemNames::Diamonds, gems - GetWallet()->GetAmount(ItemNames::Diamonds));
        Random::Shared().Seed(1);
        const auto before = ReadBelongings();
        const std::string deed = act();
        const auto changes = Differences(before, ReadBelongings());
        // What changes although the deed has no name is still written, as "besides", but it counts
        // as not done and so ends the loop over an errand.
        if (!deed.empty() || !changes.empty())
            Write(fmt::format("{}: {}", deed.empty() ? "besides" : deed, fmt::join(changes, ", ")));
        return !deed.empty();
    }

    // Presses these buttons one after the other, as far as they are there. Whether the last one is.
    bool Press(const std::vector<const char*>& buttons) {
        // Stops at the first button that is missing, hidden or disabled; those before it have been
        // tapped by then.
        bool isThere = true;
        for (const char* name : buttons) {
            // Looked up anew for each button, since the last tap may have opened a popup that
            // holds the next one.
            const auto popup = Player::TopPopup();
            const auto button = (popup ? popup : GetOpenMainMenu()->Owner())->FindBelow(name);
            isThere = button && button->IsActiveInHierarchy() &&
                      button->GetComponentInChildren<Button>()->IsInteractable();
            if (!isThere) break;
            _game.Hand.Tap(*button);
            _game.Hand.Wait(3);
        }
        return isThere;
    }

    // Picks something where he has the choice, pays, and claims the first day at once.
    std::string TakeOffer(OfferType type) {
        IOfferService::Open(type, [] {});
        _game.Hand.Wait(2);
        // Each button has a Press of its own, as a list would end at the first one missing: an
        // offer without choices must still get to its purchase.
        for (const char* button : {"Choice1", "Choice2", "Choice3", "PurchaseButton", "ClaimButton"})
            Press({button});
        // Otherwise the next deed would look for its buttons in the popup of this offer.
        CloseAllPopups(_game);
        return fmt::format("{}, {} claimed", NameOf(type), IOfferService::GetClaimedAmount(type));
    }

    // Must stay the first field: the others are built from it, and are destroyed before it.
    PlayedGame _game;
    Explorer _explorer;
    std::unique_ptr<Player> _player;
    Errands _errands;
    std::string _text;
};

// In the morning or in the evening of his own clock. That of the server goes by Greenwich.
std::string TellVisit(const std::filesystem::path& account, int day, int zone) {
    // Subtracting the zone turns his hour into that of Greenwich: half past seven in Tokyo is
    // 22:30 of the day before, and seven in the evening in Los Angeles is 2:00 of the next day.
    const double hour = day % 2 == 0 ? 19 : 7.5;
    const DateTime start = DateTime(2026, 3, 16) + TimeSpan::FromDays(day) + TimeSpan::FromHours(hour - zone);
    const auto now = [start] { return start + TimeSpan::FromSeconds(Clock::UnscaledTime()); };
    // Both clocks must be set before the customer is made, as his constructor already plays in the
    // lobby.
    LocalGameServer::GameTime = now;
    Clock::ReplaceLocalOffset([zone](DateTime) { return TimeSpan::FromHours(zone); });
    Customer customer(account, now);
    customer.TakeAll();
    const std::string pages = customer.TellPages();
    // The next visit goes on from the account's folder, so nothing may still be waiting to be
    // saved.
    NakamaManager::Instance()->SavePendingDataNow();
    return customer.Text() + pages;
}

using Lines = std::vector<std::string>;

// Compares whole lines, so one with a single other number counts as new. The order stays, and a
// line found among the others is dropped however often it occurs.
std::string Without(const Lines& lines, const Lines& others, const char* title) {
    std::string text;
    for (const std::string& line : lines)
        if (std::ranges::find(others, line) == others.end()) text += title + line + "\n";
    return text;
}

}  // namespace

std::string TellCustomer() {
    const TemporaryFolder home;
    // Made once and then copied for each place, so that all three start from the same state.
    if (!RunInProcess([&] { LeaveAccount(home / "account", "12", PlaytestOptions()); }))
        throw Error("There is no account.");
    std::map<int, Lines> atHome;  // in London
    Lines before;
    std::string text;
    for (const auto& [place, zone] : {std::pair("London", 0), {"Tokyo", 9}, {"Los Angeles", -7}}) {
        const auto account = home / place;
        std::filesystem::copy(home / "account", account, std::filesystem::copy_options::recursive);
        text += place + std::string("\n");
        for (const int day : Days) {
            // The text comes back through a file, because the visit runs in a process of its own
            // and what it sets in memory is lost with it.
            if (!RunInProcess([&] { Files::Write(home / "told", TellVisit(account, day, zone)); }))
                throw Error(fmt::format("Day {} of a customer fails.", day));
            const std::string told = Files::Read(home / "told").value();
            Lines now;
            for (const auto& line : Split(told, '\n'))
                if (!line.empty()) now.emplace_back(line);
            text += fmt::format("Day {}\n", day);
            if (zone == 0) {
                // Only what the visit before didn't say. A line that is missing for one visit is
                // told again when it returns, and on the first day all lines are new.
                text += Without(now, before, "    ");
                atHome[day] = before = now;
            } else {
                // Told both ways: if London reads "a: 2" and Tokyo "a: 3", this gives "a: 3" and
                // "without a: 2".
                text += Without(now, atHome[day], "    ") + Without(atHome[day], now, "    without ");
            }
        }
    }
    return text;
}

}  // namespace ombrik
