#pragma once

#include <string>

#include "platform/core/Ref.h"

namespace ombrik {

// Authored data that is shared by identity: an item, a level, a sound, a picture. All who load the same path
// get the same object. Code may change it in memory; the change stays until the program ends and is never
// written back.
class Asset : public Object {
    DESCRIBED_CLASS(Asset, Object)

public:
    std::string Name() const override;                 // "Coin"
    const std::string& Path() const { return _path; }  // "items/Coin"; empty for one made at run time

protected:
    // After all members have been read.
    virtual void OnLoaded() {}

private:
    friend class Assets;
    std::string _path;
};

}  // namespace ombrik
