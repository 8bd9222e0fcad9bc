/*
 * Lets callers fade something without knowing its class; GearController implements it.
 */
#pragma once

namespace ombrik {

class IFadable {
public:
    virtual ~IFadable() = default;
    virtual void Fade(float alpha, float duration) = 0;
};

}  // namespace ombrik
