#pragma once

namespace ombrik {

class Component;

// For classes with a thousand objects of which most wait: asleep, a component costs nothing.

// Spares it the updates until that moment of game time, or until somebody wakes it.
void SleepUntil(const Component& component, double time);
void Wake(const Component& component);
// What has happened may concern anybody.
void WakeAll();

}  // namespace ombrik
