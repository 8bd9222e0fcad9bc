#pragma once

namespace ombrik {

class Component;

// For classes with thousands of objects that mostly wait: a sleeping component costs nothing.

// The component gets no updates before that moment of game time, unless somebody wakes it.
void SleepUntil(const Component& component, double time);
void Wake(const Component& component);
// Wakes all sleeping components, after an event that may concern any of them.
void WakeAll();

}  // namespace ombrik
