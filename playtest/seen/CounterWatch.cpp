/*
 * Looks at the lobby frame by frame and gathers in a set what may be gone at the next look. Flying
 * icons are found by their living particles, arrivals by events of what attracts them, and
 * counters that run back by comparing each with its reading from the look before. Take hands over
 * the set and empties it.
 */
#include "playtest/seen/CounterWatch.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <cstdlib>
#include <utility>

#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/currencies/CurrencySO.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/views/CurrencyViews.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Enumeration.h"
#include "platform/draw/Sprite.h"
#include "platform/motion/Particles.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

namespace {

// "1.5K" is 1500.
double Read(const std::string& text) {
    char* end = nullptr;
    double number = std::strtod(text.c_str(), &end);
    // Each suffix passed on the way is worth another thousand: "2M" is multiplied at K and at M,
    // which gives 2000000.
    for (const char suffix : {'K', 'M', 'B', 'T'}) {
        if (*end == '\0') break;
        number *= 1000;
        if (*end == suffix) break;
    }
    return number;
}

}  // namespace

void CounterWatch::LookAtIcons() {
    const Ref<SceneObject> flight = FlyingCurrencyService::Instance()->Owner();
    for (const auto& icons : flight->GetComponentsInChildren<ParticleSystem>())
        if (icons->ParticleCount() > 0) _found.insert("(" + icons->Sprite->Name() + ") flies");
    for (const auto& target : Scenes::FindAll<ParticleAttractor>()) {
        // Look comes here each frame, so an attractor is known by its id and gets its handler just
        // once.
        const auto [arrival, isNew] = _arrivals.try_emplace(target->InstanceId());
        if (isNew)
            arrival->second = target->ParticleArrived.Add([this, place = target->Owner()] {
                const auto counter = place->GetComponentInParent<CurrencyView>();
                const bool isCounter = counter && counter->Currency();
                _found.insert("reaches " + (isCounter ? NameOf(counter->Currency()->Id) : place->Name()));
            });
    }
}

void CounterWatch::Look() {
    // Without a lobby the old readings are dropped, so that the first look after it compares
    // nothing.
    if (NakamaManager::ReloadingGame() || !GetOpenMainMenu()) return _readings.clear();
    LookAtIcons();
    std::map<int, Reading> now;
    for (const auto& counter : Scenes::FindAll<CurrencyView>()) {
        const auto text = counter->Owner()->GetComponentInChildren<Text>();
        if (!text || !counter->Currency()) continue;
        const Reading reading{Read(text->GetText()), counter->Currency()->Amount()};
        const int id = counter->InstanceId();
        const auto before = _readings.find(id);
        // A counter that falls from 120 to 100 while 120 are still owned runs back; if the amount
        // owned falls too, it was paid.
        if (before != _readings.end() && reading.Shown < before->second.Shown &&
            reading.Owned >= before->second.Owned)
            _found.insert("the counter of " + NameOf(counter->Currency()->Id) + " runs back");
        now[id] = reading;
    }
    // Counters that are gone by now are forgotten with the old map.
    _readings = std::move(now);
}

std::string CounterWatch::Take() {
    const auto found = std::exchange(_found, {});
    return found.empty() ? "" : fmt::format("\n    {}", fmt::join(found, ", "));
}

}  // namespace ombrik
