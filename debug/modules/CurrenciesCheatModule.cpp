/*
 * Lets a tester pick a currency from the wallet and add an amount to it or set it to that amount.
 * Both buttons end in Change, which takes the text of the one input field, refuses amounts that
 * can't be valid, and books the rest on the currency that _currentCurrency points to. That index
 * belongs to _currencies, which has the same order as the options of the dropdown.
 */
#include <cmath>

#include "common/names/ItemNames.h"
#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "items/currencies/CurrencyService.h"
#include "lobby/MainMenu.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/TextInput.h"
#include "platform/ui/layout/LayoutElement.h"

namespace ombrik {

namespace {

// The amounts of the player's currencies.
class CurrenciesCheatModule : public ACheatModule {
    DESCRIBED_CLASS(CurrenciesCheatModule, ACheatModule)

public:
    std::string Title() const override { return "Currencies"; }

    void InitializeModule(Cheat::Window& window) override {
        _currencies = GetWallet()->Currencies;
        // Gold coins have to go before the options are made, so that the index of an option is
        // also the index in _currencies.
        std::erase_if(_currencies, [](const auto& currency) { return currency->Id == ItemNames::GoldCoins; });
        std::vector<Dropdown::Option> options;
        for (const auto& currency : _currencies) options.push_back({NameOf(currency->Id), currency->Icon});
        // Creating the dropdown doesn't call its action, so the index is set here to the option
        // that it shows first.
        _currentCurrency = 0;

        window.BeginHorizontal();
        window
            .AddDropdown(
                std::move(options), [this](int index) { _currentCurrency = index; },
                Cheat::CheatDropdown::Setup::Image)
            ->LayoutElement()
            ->SetSize(LayoutAxis::Horizontal, {450, 450, 0});
        // The input field is created further down. That works because the action reads
        // _currencyField on a click, not now.
        window.AddButton("Add", [this] { Change(_currencyField->GetText(), true); })
            ->LayoutElement()
            ->SetSize(LayoutAxis::Horizontal, {100, -1, 1});
        window.EndHorizontal();

        const auto set = window.AddInputButton("Set", NumberToText(_amount),
                                               [this](const std::string& text) { Change(text, false); });
        _currencyField = set->InputField;
        _currencyField->SetContentType(ContentType::DecimalNumber);
        set->Button->Owner()->GetComponent<Image>()->SetColor({0.5973107f, 0.9811321f, 0.4581701f, 1});
    }
    void OnMenuActivated() override { ShowOnlyIn<MainMenu>(); }

private:
    // Adds that amount, or sets it.
    void Change(const std::string& text, bool isAdded) {
        const auto amount = ParseDouble(text);
        const auto& currency = _currencies.at(_currentCurrency);
        // With 100 owned, adding -40 passes and adding -150 doesn't; setting looks at the number
        // alone. The test for finite values is needed because NaN and infinity aren't below 0.
        if (!amount || !std::isfinite(*amount) || *amount + (isAdded ? currency->Amount() : 0) < 0)
            return Log::Warning(Format("\"{0}\" would leave no valid amount.", text));
        _amount = *amount;
        // Setting takes everything and then adds the new amount: from 100 to 30 it consumes 100
        // and adds 30.
        if (!isAdded) currency->Consume(currency->Amount());
        currency->Add(_amount);
    }

    std::vector<Ref<CurrencySO>> _currencies;
    int _currentCurrency = 0;
    // The last accepted amount, which is also the text of the field when the section is filled
    // again.
    double _amount = 50000;
    Ref<TextInput> _currencyField;
};
DESCRIBE(CurrenciesCheatModule)

}  // namespace

}  // namespace ombrik
