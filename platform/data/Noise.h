#pragma once

namespace ombrik {

// Perlin noise: a landscape that goes up and down smoothly, about once every unit, and that is the same in
// every run. From 0 to 1, in the middle on average. For things that sway or wobble.
float PerlinNoise(float x, float y);

}  // namespace ombrik
